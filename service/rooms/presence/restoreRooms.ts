import type { Ground } from "../../ground/Ground";
import { runAlone } from "../../ground/log";
import { endStay, openStays } from "../../store/attendance";
import { deviceOfGuest } from "../../store/guests";
import { runningMeetings } from "../../store/meetings";
import { restoreWhiteboard } from "../notify";
import type { Room } from "../Room";
import type { Rooms } from "../Rooms";
import { addMember } from "../seats";
import { giveBoard } from "../share";
import { holdSeat } from "./loseConnection";

/** Opens the rooms again after a restart of the service. Their members count as cut off. */
export function restoreRooms(rooms: Rooms, ground: Ground): void {
  const { store, log } = ground;
  const { returnAfterRestart, boardAfterLoss } = ground.settings.times;
  const restored = runningMeetings(store).map((meeting) => rooms.openFor(meeting));
  for (const room of restored) runAlone(log, () => restoreWhiteboard(room));
  for (const { meeting, uid, joined } of openStays(store)) {
    const room = rooms.find(meeting);
    if (!room) {
      endStay(store, meeting, uid, Date.now());
      continue;
    }
    const device = deviceOfGuest(store, uid);
    addMember(room, { uid, guest: device !== undefined, device: device ?? "", deviceType: "", joined });
    rooms.keepOpen(room);
  }
  for (const room of restored) {
    restoreShare(room);
    for (const member of room.members.values())
      holdSeat(rooms, ground, { room, member }, returnAfterRestart, boardAfterLoss);
  }
}

/** A whiteboard goes on, a shared screen does not. Members who come back are told, since they may not know it yet. */
function restoreShare(room: Room): void {
  const { sharer } = room.meeting;
  giveBoard(room);
  if (!room.share && sharer !== "0") room.pushShareEnd(sharer);
}
