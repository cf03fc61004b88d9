import { type Meeting, MeetingStatus } from "./meetings";
import type { Store } from "./Store";

/** Notes which meeting a form has ordered. Each form has a key of its own. */
export function noteOrder(store: Store, uid: string, key: string, meeting: string): void {
  store.run("INSERT OR REPLACE INTO orders (uid, key, meeting) VALUES (?, ?, ?)", uid, key, meeting);
}

/** What the form has ordered before, unless that was cancelled or is over. */
export function orderedMeeting(store: Store, uid: string, key: string): Meeting | undefined {
  return store.row<Meeting>(
    "SELECT meetings.* FROM orders JOIN meetings ON number = meeting WHERE uid = ? AND key = ? AND status IN (?, ?)",
    uid,
    key,
    MeetingStatus.waiting,
    MeetingStatus.running,
  );
}
