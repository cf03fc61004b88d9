import type { Store } from "./Store";

/** The account that a social account signs in to, once a phone has been bound. */
export function accountOfSocial(store: Store, social: string): string | undefined {
  return store.row<{ uid: string }>("SELECT uid FROM socialAccounts WHERE social = ?", social)?.uid;
}

export function bindSocial(store: Store, social: string, uid: string): void {
  store.run("INSERT OR REPLACE INTO socialAccounts (social, uid) VALUES (?, ?)", social, uid);
}
