import { VmtgMtgmgrMeetingEndSchema } from "../../../protocol/generated/broadcast_pb";
import type { Room } from "../Room";
import type { Rooms } from "../Rooms";

/** Ends the meeting for everybody. Sends only this push, since members would see a second message otherwise. */
export function endMeeting(rooms: Rooms, room: Room): void {
  room.push(VmtgMtgmgrMeetingEndSchema, { meetingid: room.number });
  for (const member of room.members.values()) {
    member.patience?.();
    rooms.takeBack(member);
    room.noteLeave(member.uid);
  }
  room.members.clear();
  room.share = undefined;
  rooms.close(room, "endedByHost");
}
