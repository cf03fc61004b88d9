import { VmtgMtgmgrUpdateMeetingShareStatusSchema } from "../../protocol/generated/broadcast_pb";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { screenUid } from "../../protocol/uids";
import { endWhiteboard } from "./notify";
import type { Room } from "./Room";
import { endStream } from "./streams";

export function startShareOf(room: Room, uid: string, kind: number): void {
  room.save({ sharer: uid });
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

/** Ends what a page shared that has been closed or reloaded. A whiteboard goes on: its owner may be back soon. */
export function endShareOfPage(room: Room, uid: string): void {
  if (room.share?.kind !== MemberStatusFlag.MFWhiteboard) endShareOf(room, uid);
}

/** Gives the whiteboard of a member who leaves to another one who may draw: it belongs to all who have drawn on it. */
export function passBoardOn(room: Room, uid: string): void {
  const { whiteboard, share, members, host } = room;
  if (!whiteboard || share?.uid !== uid) return;
  const kind = MemberStatusFlag.MFWhiteboard;
  const heir = [host, ...members.values()].find((member) => member && member.uid !== uid && member.rights & kind);
  if (heir) startShareOf(room, heir.uid, kind);
}
