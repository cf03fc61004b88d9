import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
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
  /** Ends the join early: who has left the page does not want to find himself in a meeting. Then the join rejects. */
  signal?: AbortSignal;
  /** The meeting has answered, whatever it says. */
  onAnswered?: () => void;
  /** The meeting takes the user, be it with a password. */
  onAdmitted?: () => void;
}

/** Leads into a meeting that exists. Answers why the user does not get in, for whoever started it to show. */
export async function joinMeeting(wish: Wish, road: Road): Promise<string | undefined> {
  const { meetingId } = wish;
  meetingRoomManager.setMeetingId(meetingId);
  const answer = await RoomRequestModel.reqMeetingMemberInfo({ meetingId });
  road.signal?.throwIfAborted();
  if (!answer) return getLocale("Sign_bad_network");
  road.onAnswered?.();
  if (answer.rescode !== 0) return refuse(answer.description, road);
  road.onAdmitted?.();

  const { roomid: roomId, channelid: channelId, memberStatus: selfStatus, needPasswd } = answer;
  const entry = { ...wish, roomId, channelId, selfStatus };
  if (needPasswd === 0 || road.password) return enterMeeting(entry, road);
  const password = await road.askPassword();
  if (password === undefined) return undefined;
  return enterMeeting({ ...entry, ...road.withAskedPassword }, { ...road, password });
}

type LastSteps = Pick<Road, "password" | "isGuest" | "signal">;

let lastEntry: Promise<unknown> = Promise.resolve();

/**
 * Takes the seat in the meeting and opens its room. Answers as `joinMeeting` does. A user has one seat in all, so each
 * join waits for the one before.
 */
export function enterMeeting(entry: RoomEntry, road: LastSteps = {}): Promise<string | undefined> {
  const entered = lastEntry.then(() => enter(entry, road));
  lastEntry = entered.catch(() => {});
  return entered;
}

async function enter(entry: RoomEntry, road: LastSteps): Promise<string | undefined> {
  // Another join was quicker, and the user is in its meeting.
  if (meetingRoomManager.inMeeting) return undefined;
  const { meetingId, roomId } = entry;
  const { ok, message } = await KVChattoJoinLogic.chattoJoinRoom(roomId, { meetingId, pwd: road.password });
  if (!ok) return refuse(message, road);
  const hasOpened = !road.signal?.aborted && (await KVRouter.pushMeetingRoom(entry));
  // A seat without a room would stand in the others' lists for good.
  if (!hasOpened && !meetingRoomManager.isInMeeting(meetingId)) PortixChatto.leaveChatRoom({ chatRoomId: roomId });
  return undefined;
}

function refuse(reason: string, { isGuest }: Pick<Road, "isGuest">): string {
  if (isGuest) UserModel.userModelStore.anonymousLogout();
  return reason;
}
