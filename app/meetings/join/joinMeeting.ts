import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVToast } from "../../core/KVToast";
import { KVRouter, type RoomEntry } from "../../core/navigation/KVRouter";
import { getLocale } from "../../core/texts/KVLocale";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { UserModel } from "../../session/UserModel";
import { KVChattoJoinLogic } from "./KVChattoJoinLogic";

/** What a user brings along when he asks for a meeting. The meeting adds its room. */
export type Wish = Omit<RoomEntry, "roomId" | "channelId" | "selfStatus">;

/** In what the roads into a meeting differ. */
export interface Road {
  /** Known beforehand, as from a link. */
  password?: string | undefined;
  /** Asks for the meeting's password. Nothing means that the user goes no further this way. */
  askPassword: () => Promise<string | undefined>;
  /** Other facts for whoever had to give the password. */
  withAskedPassword?: Partial<Wish>;
  /** He signed in for this meeting alone. When it refuses him, he is signed out again. */
  isGuest?: boolean;
  /** How long a refusal stands, in seconds. */
  toastSeconds?: number;
  /** Ends the join early: who has left the page does not want to find himself in a meeting. Then the join rejects. */
  signal?: AbortSignal;
  /** The meeting takes the user, be it with a password. */
  onAdmitted?: () => void;
}

/** The one road into a meeting that exists. Answers why it ended before the room, which the user has been told. */
export async function joinMeeting(wish: Wish, road: Road): Promise<string | undefined> {
  const { isGuest = false, toastSeconds = 1, signal } = road;
  const { meetingId } = wish;
  meetingRoomManager.setMeetingId(meetingId);
  const answer = await RoomRequestModel.reqMeetingMemberInfo({ meetingId });
  signal?.throwIfAborted();
  if (!answer) return tell(getLocale("Sign_bad_network"));
  const { rescode, description, roomid: roomId, channelid: channelId, memberStatus: selfStatus, needPasswd } = answer;
  if (rescode !== 0) {
    if (isGuest) UserModel.userModelStore.anonymousLogout();
    return tell(description, toastSeconds);
  }
  road.onAdmitted?.();
  const entry = { ...wish, roomId, channelId, selfStatus };
  if (needPasswd === 0 || road.password) return enterMeeting(entry, road);
  const password = await road.askPassword();
  if (password === undefined) return undefined;
  return enterMeeting({ ...entry, ...road.withAskedPassword }, { ...road, password });
}

/** Takes the seat in the meeting and opens its room. Answers as `joinMeeting` does. */
export async function enterMeeting(
  entry: RoomEntry,
  { password, isGuest = false, signal }: Pick<Road, "password" | "isGuest" | "signal"> = {},
): Promise<string | undefined> {
  const { meetingId, roomId } = entry;
  const { ok, message } = await KVChattoJoinLogic.chattoJoinRoom(roomId, { meetingId, pwd: password });
  if (!ok) {
    if (isGuest) UserModel.userModelStore.anonymousLogout();
    return tell(message);
  }
  const hasOpened = !signal?.aborted && (await KVRouter.pushMeetingRoom(entry));
  // A seat without a room would stand in the others' lists for good.
  if (!hasOpened && !meetingRoomManager.isInMeeting(meetingId)) PortixChatto.leaveChatRoom({ chatRoomId: roomId });
  return undefined;
}

/** Tells the user why he does not get in, and answers it. */
export function tell(reason: string, duration = 2): string {
  KVToast.show(reason, { duration });
  return reason;
}
