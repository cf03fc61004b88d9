import { type Meeting, MeetingStatus } from "./meetings";
import type { Store } from "./Store";

/** Stores which meeting a form has created. Each form has its own key. */
export function noteOrder(store: Store, uid: string, key: string, meeting: string): void {
  store.run("INSERT OR REPLACE INTO orders (uid, key, meeting) VALUES (?, ?, ?)", uid, key, meeting);
}

/** The meeting that the form has created before, unless it was cancelled or is over. */
export function orderedMeeting(store: Store, uid: string, key: string): Meeting | undefined {
  return store.row<Meeting>(
    "SELECT meetings.* FROM orders JOIN meetings ON number = meeting WHERE uid = ? AND key = ? AND status IN (?, ?)",
    uid,
    key,
    MeetingStatus.waiting,
    MeetingStatus.running,
  );
}
