import { MemberStatusFlag } from "../../../protocol/generated/global_pb";
import type { Ground } from "../../ground/Ground";
import { runAlone } from "../../ground/log";
import { endStay, openStays } from "../../store/attendance";
import { deviceOfGuest } from "../../store/guests";
import { runningMeetings } from "../../store/meetings";
import { restoreWhiteboard } from "../notify";
import type { Room } from "../Room";
import type { Rooms } from "../Rooms";
import { addMember } from "../seats";
import { holdSeat } from "./loseConnection";

/** Opens the rooms again after a restart of the service. Their members count as cut off. */
export function restoreRooms(rooms: Rooms, ground: Ground): void {
  const { store, settings, log } = ground;
  const restored = runningMeetings(store).map((meeting) => rooms.openFor(meeting));
  for (const room of restored) runAlone(log, () => restoreWhiteboard(room));
  for (const { meeting, uid, joined } of openStays(store)) {
    const room = rooms.find(meeting);
    if (!room) {
      endStay(store, meeting, uid, Date.now());
      continue;
    }
    const device = deviceOfGuest(store, uid);
    const member = addMember(room, { uid, guest: device !== undefined, device: device ?? "", deviceType: "", joined });
    rooms.keepOpen(room);
    holdSeat(rooms, ground, { room, member }, settings.times.returnAfterRestart);
  }
  for (const room of restored) restoreShare(room);
}

/** A whiteboard goes on, a shared screen does not. Members who come back are told, since they may not know it yet. */
function restoreShare(room: Room): void {
  const { whiteboard, meeting } = room;
  if (whiteboard) room.share = { uid: meeting.sharer, kind: MemberStatusFlag.MFWhiteboard };
  else if (meeting.sharer !== "0") room.pushShareEnd(meeting.sharer);
}
