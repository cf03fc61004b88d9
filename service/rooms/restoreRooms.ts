import type { Service } from "../calls/Service";
import { endStay, openStays } from "../store/attendance";
import { runningMeetings } from "../store/meetings";

/** After a restart the rooms stand again, and wait for those who were inside. */
export function restoreRooms({ store, rooms, timers, settings }: Service): void {
  const started = Date.now();
  for (const meeting of runningMeetings(store)) rooms.openFor(meeting);
  for (const { meeting, uid } of openStays(store)) rooms.find(meeting)?.missing.set(uid, 0);
  timers.after(settings.times.returnAfterRestart, () => {
    for (const { meeting, uid } of openStays(store)) {
      if (!rooms.find(meeting)?.members.has(uid)) endStay(store, meeting, uid, started);
    }
  });
}
