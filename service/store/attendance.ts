import type { Store } from "./Store";

/** One stay of a user in a meeting. `left` is null while it lasts. */
export interface Stay {
  meeting: string;
  uid: string;
  joined: number;
  left: number | null;
}

/** A user's stays in one meeting. Without a limit, a script that joins again and again could fill the disk. */
const mostKept = 500;

/** Begins a stay. If the end of the last one could not be stored, that one goes on. */
export function beginStay(store: Store, meeting: string, uid: string, at: number): void {
  if (hasOpenStay(store, meeting, uid)) return;
  store.run("INSERT INTO attendance (meeting, uid, joined) VALUES (?, ?, ?)", meeting, uid, at);
  const own = "SELECT id FROM attendance WHERE meeting = ? AND uid = ? ORDER BY id DESC LIMIT -1 OFFSET ?";
  store.run(`DELETE FROM attendance WHERE id IN (${own})`, meeting, uid, mostKept);
}

export function endStay(store: Store, meeting: string, uid: string, at: number): void {
  store.run("UPDATE attendance SET left = ? WHERE meeting = ? AND uid = ? AND left IS NULL", at, meeting, uid);
}

/** The stays that have not ended, also from before a restart of the service. */
export function openStays(store: Store): Stay[] {
  return store.rows<Stay>("SELECT meeting, uid, joined, left FROM attendance WHERE left IS NULL");
}

export function hasOpenStay(store: Store, meeting: string, uid: string): boolean {
  return (
    store.row("SELECT id FROM attendance WHERE meeting = ? AND uid = ? AND left IS NULL", meeting, uid) !== undefined
  );
}

/** When the first of the present members joined. */
export function firstArrival(store: Store, meeting: string): number | undefined {
  const first = "SELECT joined FROM attendance WHERE meeting = ? AND left IS NULL ORDER BY joined LIMIT 1";
  return store.row<{ joined: number }>(first, meeting)?.joined;
}

export function staysOf(store: Store, meeting: string, uid: string): Stay[] {
  return store.rows<Stay>(
    "SELECT meeting, uid, joined, left FROM attendance WHERE meeting = ? AND uid = ? ORDER BY id",
    meeting,
    uid,
  );
}
