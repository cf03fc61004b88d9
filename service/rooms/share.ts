import { VmtgMtgmgrUpdateMeetingShareStatusSchema } from "../../protocol/generated/broadcast_pb";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { screenUid } from "../../protocol/uids";
import { endWhiteboard } from "./notify";
import type { Member, Room } from "./Room";
import { endStream } from "./streams";

export function startShareOf(room: Room, uid: string, kind: number): void {
  room.share = { uid, kind };
  const started = { uid, meetingid: room.number, operType: 0, memberFStatus: kind };
  room.push(VmtgMtgmgrUpdateMeetingShareStatusSchema, started);
}

/** Ends a member's share, with the whiteboard's session or the screen's stream. */
export function endShareOf(room: Room, uid: string): void {
  if (room.share?.uid !== uid) return;
  room.share = undefined;
  room.pushShareEnd(uid);
  endWhiteboard(room, uid);
  endStream(room, screenUid(uid), "quit");
}

/** Ends what a page has shared that was closed or reloaded. A whiteboard goes on: its owner may come back. */
export function endShareOfPage(room: Room, uid: string): void {
  if (!room.whiteboard?.isReady) endShareOf(room, uid);
}

/**
 * Gives the whiteboard to the member who has opened it. When he leaves, the host gets it, or the organiser, who is the
 * next host, or else another member who may draw. This one keeps it until the first is back, or he leaves, too.
 */
export function giveBoard(room: Room, leaver?: Member): void {
  const { whiteboard, meeting, members, share } = room;
  if (!whiteboard?.isReady) return;
  const kind = MemberStatusFlag.MFWhiteboard;
  const first = [whiteboard.creator, share?.uid ?? "", meeting.host, meeting.organiser].map((uid) => members.get(uid));
  const owner = [...first, ...members.values()].find((member) => member && member !== leaver && member.rights & kind);
  if (owner && owner.uid !== share?.uid) startShareOf(room, owner.uid, kind);
}
