import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import type { Doors } from "../../core/navigation/doors";
import { KVRouter, type RoomEntry } from "../../core/navigation/KVRouter";
import { getLocale } from "../../core/texts/KVLocale";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { UserModel } from "../../session/UserModel";
import { KVChattoJoinLogic } from "./KVChattoJoinLogic";

/** A room entry without the fields that come with the meeting's answer. */
export type Wish = Omit<RoomEntry, "roomId" | "channelId" | "selfStatus">;

/** Options for the different ways to join. */
export interface Road {
  /** Already known, for example from a link. */
  password?: string | undefined;
  /** Asks for the meeting's password. Undefined cancels the join. */
  askPassword: () => Promise<string | undefined>;
  /** Called when the meeting refuses the password. It must not be tried again. */
  onWrongPassword?: () => void;
  /** Replaces these fields of the entry if the user had to enter the password. */
  withAskedPassword?: Partial<Wish>;
  /** The user is a guest. If the meeting refuses him, he is signed out again. */
  isGuest?: boolean;
  /** Aborts the join when the user leaves the page. The join then rejects. */
  signal?: AbortSignal;
  /** Called after any answer, even a refusal. */
  onAnswered?: () => void;
  /** Called when the meeting admits the user. He may still have to enter its password. */
  onAdmitted?: () => void;
}

/** The last invitation by link that a meeting has refused. The join pages start with it until the user is in a meeting. */
export const refusedInvitation: { current: Doors["anonymousJoin"] } = { current: {} };
// The next user of this page must not come in with its password.
UserModel.userModelStore.addChangeLoginCallback((isLogin) => {
  if (!isLogin) refusedInvitation.current = {};
});

/** Joins an existing meeting. Returns the error text for the caller to show, if the join fails. */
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

type LastSteps = Pick<Road, "password" | "onWrongPassword" | "isGuest" | "signal">;

let lastEntry: Promise<unknown> = Promise.resolve();

/**
 * Enters the meeting's chat room and opens the meeting. Returns the same as `joinMeeting`. A user can be in only one
 * meeting, so each join waits for the previous one.
 */
export function enterMeeting(entry: RoomEntry, road: LastSteps = {}): Promise<string | undefined> {
  const entered = lastEntry.then(() => enter(entry, road));
  lastEntry = entered.catch(() => {});
  return entered;
}

async function enter(entry: RoomEntry, road: LastSteps): Promise<string | undefined> {
  // Another join was faster, and the user is already in a meeting.
  if (meetingRoomManager.inMeeting) return undefined;
  const { meetingId, roomId } = entry;
  const ticket = UserModel.userModelStore.opt.catch(() => undefined);
  const join = KVChattoJoinLogic.chattoJoinRoom(roomId, { meetingId, pwd: road.password });
  const { ok, isWrongPassword, message } = await join;
  if (isWrongPassword) {
    road.onWrongPassword?.();
    if (refusedInvitation.current.meetingId === meetingId) refusedInvitation.current = { meetingId };
  }
  if (!ok) return refuse(message, road);
  const hasOpened = !road.signal?.aborted && (await KVRouter.pushMeetingRoom({ ...entry, ticket }));
  if (hasOpened) refusedInvitation.current = {};
  // Otherwise the others would see the user in their member lists forever.
  if (!hasOpened && !meetingRoomManager.isInMeeting(meetingId)) PortixChatto.leaveChatRoom({ chatRoomId: roomId });
  return undefined;
}

function refuse(reason: string, { isGuest }: Pick<Road, "isGuest">): string {
  if (isGuest) UserModel.userModelStore.anonymousLogout();
  return reason;
}
