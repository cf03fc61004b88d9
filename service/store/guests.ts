import { nextUid } from "./counters";
import type { Store } from "./Store";
import { hashOf, newSecret } from "./secrets";

export interface GuestToken {
  uid: string;
  token: string;
  /** When it ends, in milliseconds. */
  expires: number;
}

/** Until when a device is barred from joining as a guest, in milliseconds. `undefined` if it is not barred. */
export function barredUntil(store: Store, device: string): number | undefined {
  const bar = store.row<{ unblocktime: number }>("SELECT unblocktime FROM barredDevices WHERE device = ?", device);
  return bar && bar.unblocktime > Date.now() ? bar.unblocktime : undefined;
}

export function barDevice(store: Store, device: string, until: number): void {
  store.run("INSERT OR REPLACE INTO barredDevices (device, unblocktime) VALUES (?, ?)", device, until);
}

/** Adds a guest: a user without an account. */
export function addGuest(store: Store, device: string, seconds: number): GuestToken {
  return store.together(() => {
    const uid = nextUid(store);
    store.run("INSERT INTO guests (uid, device) VALUES (?, ?)", uid, device);
    return addToken(store, uid, seconds);
  });
}

/** Gives a new token for a valid one. The old one stays valid until the new one is used. */
export function renewToken(store: Store, uid: string, token: string, seconds: number): GuestToken | undefined {
  if (!findGuest(store, uid, token)) return undefined;
  // A script could add millions.
  store.run("DELETE FROM guestTokens WHERE uid = ? AND token <> ?", uid, hashOf(token));
  return addToken(store, uid, seconds);
}

function addToken(store: Store, uid: string, seconds: number): GuestToken {
  const token = newSecret();
  const expires = Date.now() + seconds * 1000;
  store.run("INSERT INTO guestTokens (token, uid, expires) VALUES (?, ?, ?)", hashOf(token), uid, expires);
  return { uid, token, expires };
}

/** Lets nobody sign in as this guest any more. */
export function endTokens(store: Store, uid: string): void {
  store.run("DELETE FROM guestTokens WHERE uid = ?", uid);
}

/** Forgets guests whose last token ended a day ago. */
export function forgetGuests(store: Store): void {
  store.together(() => {
    store.run("DELETE FROM guestTokens WHERE expires < ?", Date.now() - 24 * 3_600_000);
    store.run("DELETE FROM guests WHERE uid NOT IN (SELECT uid FROM guestTokens)");
    store.run("DELETE FROM barredDevices WHERE unblocktime < ?", Date.now());
  });
}

/** `undefined` if there is no guest with this uid. */
export function deviceOfGuest(store: Store, uid: string): string | undefined {
  return store.row<{ device: string }>("SELECT device FROM guests WHERE uid = ?", uid)?.device;
}

/** The guest with this uid and token, if the token is valid. */
export function findGuest(store: Store, uid: string, token: string): { device: string; expires: number } | undefined {
  return store.row(
    "SELECT device, expires FROM guestTokens JOIN guests USING (uid) WHERE token = ? AND uid = ? AND expires > ?",
    hashOf(token),
    uid,
    Date.now(),
  );
}

/** Ends the guest's older tokens, as soon as he uses this one. */
export function startToken(store: Store, uid: string, token: string): void {
  store.run(
    "DELETE FROM guestTokens WHERE uid = ? AND expires < (SELECT expires FROM guestTokens WHERE token = ?)",
    uid,
    hashOf(token),
  );
}
