import type { Store } from "./Store";

/** What somebody may share and draw in an open meeting. It outlives his seat: whoever comes back goes on as before. */
export function keepShareRights(store: Store, meeting: string, uid: string, rights: number): void {
  store.run("INSERT OR REPLACE INTO shareRights (meeting, uid, rights) VALUES (?, ?, ?)", meeting, uid, rights);
}

export function keptShareRights(store: Store, meeting: string, uid: string): number {
  const sql = "SELECT rights FROM shareRights WHERE meeting = ? AND uid = ?";
  return store.row<{ rights: number }>(sql, meeting, uid)?.rights ?? 0;
}
