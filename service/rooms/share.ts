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
 * Who has the whiteboard when a member has left: whoever has opened it, or has it already, or else the host, the organiser,
 * who is the next host, or another member who may draw.
 */
export function nextOwner({ whiteboard, share, meeting, members }: Room, leaver?: Member): Member | undefined {
  if (!whiteboard?.isReady) return undefined;
  const first = [whiteboard.creator, share?.uid ?? "", meeting.host, meeting.organiser].map((uid) => members.get(uid));
  return [...first, ...members.values()].find(
    (member) => member && member !== leaver && member.rights & MemberStatusFlag.MFWhiteboard,
  );
}

/** Gives the whiteboard to its next owner. Nothing else changes. */
export function giveBoard(room: Room, leaver?: Member): void {
  const owner = nextOwner(room, leaver);
  if (owner && owner.uid !== room.share?.uid) startShareOf(room, owner.uid, MemberStatusFlag.MFWhiteboard);
}
