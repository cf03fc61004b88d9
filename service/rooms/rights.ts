import type { MessageInitShape } from "@bufbuild/protobuf";
import {
  VmtgMtgmgrMemberApplyStatusChangeSchema,
  VmtgMtgmgrUpdatemeetingMemberMediaSchema,
  VmtgMtgmgrUpdatemeetingMemberSharedSchema,
} from "../../protocol/generated/broadcast_pb";
import {
  type ActionType,
  MemberStatusFlag,
  type MtgMemberStatusSchema,
  RoomTemplateInfoFlag,
} from "../../protocol/generated/global_pb";
import { shareRights } from "../../protocol/shareRights";
import { clockAt, timeText } from "../store/clock";
import type { TemplateInfo } from "../store/meetings";
import { keepShareRights, keptShareRights } from "../store/shareRights";
import type { Member, Room } from "./Room";
import { silence } from "./streams";

export const audio = MemberStatusFlag.MFAudio;
export const video = MemberStatusFlag.MFVideo;
export const hostRights = 255;

/** Whether one more member may get the right to speak or to show video. */
export function hasRoomFor(room: Room, right: number): boolean {
  const { maxAudio, maxVideo } = room.ground.settings;
  const holders = [...room.members.values()].filter(({ rights }) => rights & right).length;
  return holders < (right === audio ? maxAudio : maxVideo);
}

export function rightsAtEntry(room: Room, uid: string): number {
  return [audio, video].reduce(
    (rights, right) => (room.meeting.rights & right && hasRoomFor(room, right) ? rights | right : rights),
    keptShareRights(room.ground.store, room.number, uid),
  );
}

/** All changes of rights go through here: a lost one mutes the member at once, a new one ends his request for it. */
export function giveRights(room: Room, member: Member, rights: number): void {
  if ((member.rights ^ rights) & shareRights) {
    keepShareRights(room.ground.store, room.number, member.uid, rights & shareRights);
  }
  member.rights = rights;
  member.requests &= ~rights;
  silence(room, member);
}

/** Tells everybody what a member may use now. Clients replace the old rights, so all of them are sent. */
export function pushRights(room: Room, { uid, rights }: Member, rescode: ActionType = 0): void {
  const fields = { meetingid: room.number, member: uid, memberFAuthority: rights, rescode };
  room.push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, fields);
}

export function pushShareRights(room: Room, { uid, rights }: Member): void {
  const fields = { meetingid: room.number, member: uid, memberFAuthority: rights };
  room.push(VmtgMtgmgrUpdatemeetingMemberSharedSchema, fields);
}

/** Answers a member's request for a device. `host` is "0" if no host is inside. */
export function answerRequest(room: Room, member: Member, right: number, agrees: boolean, host = "0"): void {
  if (agrees) giveRights(room, member, member.rights | right);
  member.requests &= ~right;
  if (agrees) pushRights(room, member);
  room.push(VmtgMtgmgrMemberApplyStatusChangeSchema, {
    meetingid: room.number,
    hostmember: host,
    member: member.uid,
    applyType: right === audio ? 0n : 1n,
    result: agrees ? 1 : 0,
  });
}

/** A member as the others see him. `own`: for the member himself, who also learns which devices start switched on. */
export function memberStatus(room: Room, member: Member, own: boolean): MessageInitShape<typeof MtgMemberStatusSchema> {
  const isHost = room.host === member;
  const shared = room.share?.uid === member.uid ? room.share.kind : 0;
  return {
    member: member.uid,
    roleType: isHost ? 1 : 0,
    MemberFStatus: shared | (own ? devicesAtEntry(room.template, isHost) : 0),
    MemberFAuthority: member.rights,
    deviceType: member.deviceType,
    name: member.info.nick ?? "",
    joinTime: timeText(clockAt(member.joined)),
    sysNoteFlag: member.requests,
  };
}

/** The same for a user who has not joined yet. */
export function statusAtEntry(room: Room, uid: string): MessageInitShape<typeof MtgMemberStatusSchema> {
  const isHost = comesAsHost(room, uid);
  return {
    member: uid,
    roleType: isHost ? 1 : 0,
    MemberFStatus: devicesAtEntry(room.template, isHost),
    MemberFAuthority: isHost ? hostRights : rightsAtEntry(room, uid),
  };
}

/**
 * Whether a user is host as soon as he joins. The organiser is, also if another member is host: she may have chosen him
 * by mistake, and he may not know it, so nobody could give the meeting back. If she was only cut off, he stays host.
 */
export function comesAsHost({ meeting, host, missing }: Room, uid: string): boolean {
  return uid === meeting.host || (uid === meeting.organiser && (!host || !missing.has(uid)));
}

function devicesAtEntry({ roomTemplateStatus }: TemplateInfo, isHost: boolean): number {
  const { THostaudio, TFHostvideo, TFMemberaudio, TFMembervideo } = RoomTemplateInfoFlag;
  const has = (flag: number) => (roomTemplateStatus & flag) !== 0;
  return (
    (has(isHost ? THostaudio : TFMemberaudio) ? audio : 0) | (has(isHost ? TFHostvideo : TFMembervideo) ? video : 0)
  );
}
