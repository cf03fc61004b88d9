import type { Store } from "./Store";

/** Stores a member's rights to share and draw in an open meeting, so that he still has them when he comes back. */
export function keepShareRights(store: Store, meeting: string, uid: string, rights: number): void {
  store.run("INSERT OR REPLACE INTO shareRights (meeting, uid, rights) VALUES (?, ?, ?)", meeting, uid, rights);
}

export function keptShareRights(store: Store, meeting: string, uid: string): number {
  const sql = "SELECT rights FROM shareRights WHERE meeting = ? AND uid = ?";
  return store.row<{ rights: number }>(sql, meeting, uid)?.rights ?? 0;
}
