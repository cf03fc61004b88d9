import { PortixChatto } from "../../app/bridges/chatto/PortixChatto";
import { meetingRoomManager } from "../../app/core/KVMeetingRoomManager";
import type { RoomFacts } from "../../app/core/navigation/doors";
import { RoomRequestModel } from "../../app/requests/RoomRequestModel";
import { UserModel } from "../../app/session/UserModel";

/** Joins a meeting as a guest. Returns the facts with which its room opens. */
export async function enterAsGuest(uid: string, token: string, meetingId: string): Promise<RoomFacts> {
  await UserModel.userModelStore.anonymousLogin(uid, token);
  meetingRoomManager.setMeetingId(meetingId);
  const info = await RoomRequestModel.reqMeetingMemberInfo({ meetingId });
  if (info?.rescode !== 0) throw new Error(`No way into the meeting: ${info?.description}`);
  const { roomid: roomId, channelid: channelId, memberStatus: selfStatus } = info;
  const { success, message } = await PortixChatto.joinChatRoom({ chatRoomId: roomId, extra: {} });
  if (!success) throw new Error(`No seat in the meeting: ${message}`);
  return { meetingId, roomId, channelId, selfStatus };
}
