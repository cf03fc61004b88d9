import type { MessageInitShape } from "@bufbuild/protobuf";
import { VmtgMtgmgrUpdatemeetingMemberMediaSchema } from "../../protocol/generated/broadcast_pb";
import {
  type ActionType,
  MemberStatusFlag,
  type MtgMemberStatusSchema,
  RoomTemplateInfoFlag,
} from "../../protocol/generated/global_pb";
import { clockAt, timeText } from "../store/clock";
import type { TemplateInfo } from "../store/meetings";
import type { Member, Room } from "./Room";

export const audio = MemberStatusFlag.MFAudio;
export const video = MemberStatusFlag.MFVideo;
export const hostWord = 255;

/** A screen's stream bears its owner's uid with this bit. */
const screenBit = 1n << 35n;

export function realUid(uid: string): string {
  return String(BigInt(uid) & ~screenBit);
}

export function screenUid(uid: string): string {
  return String(BigInt(uid) | screenBit);
}

/** Whether one more member may get the right to speak or to show video. */
export function hasRoomFor(room: Room, right: number): boolean {
  const { maxAudio, maxVideo } = room.ground.settings;
  const holders = [...room.members.values()].filter(({ word }) => word & right).length;
  return holders < (right === audio ? maxAudio : maxVideo);
}

export function wordAtEntry(room: Room, uid: string): number {
  if (uid === room.meeting.host) return hostWord;
  return [audio, video].reduce(
    (word, right) => (room.meeting.word & right && hasRoomFor(room, right) ? word | right : word),
    0,
  );
}

/** Tells everybody what a member may use now. Clients replace the old word, so it is always complete. */
export function pushWord(room: Room, { uid, word }: Member, rescode: ActionType = 0): void {
  const fields = { meetingid: room.number, member: uid, memberFAuthority: word, rescode };
  room.push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, fields);
}

/** A member as the others see him, and with `own` as he sees himself: then it also says which devices start. */
export function memberStatus(room: Room, member: Member, own: boolean): MessageInitShape<typeof MtgMemberStatusSchema> {
  const isHost = room.host === member;
  const shared = room.share?.uid === member.uid ? room.share.kind : 0;
  return {
    member: member.uid,
    roleType: isHost ? 1 : 0,
    MemberFStatus: shared | (own ? devicesAtEntry(room.template, isHost) : 0),
    MemberFAuthority: member.word,
    deviceType: member.deviceType,
    name: member.info.nick ?? "",
    joinTime: timeText(clockAt(member.joined)),
    sysNoteFlag: member.requests,
  };
}

export function devicesAtEntry({ roomTemplateStatus }: TemplateInfo, isHost: boolean): number {
  const { THostaudio, TFHostvideo, TFMemberaudio, TFMembervideo } = RoomTemplateInfoFlag;
  const has = (flag: number) => (roomTemplateStatus & flag) !== 0;
  return (
    (has(isHost ? THostaudio : TFMemberaudio) ? audio : 0) | (has(isHost ? TFHostvideo : TFMembervideo) ? video : 0)
  );
}
