import type { Ground } from "../../ground/Ground";
import { endStay, openStays } from "../../store/attendance";
import { runningMeetings } from "../../store/meetings";
import type { Rooms } from "../Rooms";

/** After a restart the rooms stand again, and wait for those who were inside. */
export function restoreRooms(rooms: Rooms, { store, timers, settings }: Ground): void {
  const started = Date.now();
  for (const meeting of runningMeetings(store)) rooms.openFor(meeting);
  for (const { meeting, uid } of openStays(store)) rooms.find(meeting)?.missing.set(uid, 0);
  timers.after(settings.times.returnAfterRestart, () => {
    for (const { meeting, uid } of openStays(store)) {
      if (!rooms.find(meeting)?.members.has(uid)) endStay(store, meeting, uid, started);
    }
  });
}
