import type { Store } from "./Store";
import { hashOf, newSecret } from "./secrets";

/**
 * Why a stored sign-in is no longer valid: the account has another number, another device took over, or the password was
 * changed.
 */
export type Revocation = 1 | 100 | 101;

interface SignIn {
  uid: string;
  device: string;
  /** 0 while it is valid. */
  revoked: 0 | Revocation;
}

/** Stores a sign-in, so that the user need not sign in again on this device. Returns the secret for the device. */
export function rememberSignIn(store: Store, uid: string, device: string): string {
  const secret = newSecret();
  store.together(() => {
    store.run("DELETE FROM signIns WHERE uid = ? AND device = ?", uid, device);
    store.run("INSERT INTO signIns (secret, uid, device, revoked) VALUES (?, ?, ?, 0)", hashOf(secret), uid, device);
  });
  return secret;
}

export function findSignIn(store: Store, secret: string): SignIn | undefined {
  return store.row<SignIn>("SELECT uid, device, revoked FROM signIns WHERE secret = ?", hashOf(secret));
}

export function forgetSignIn(store: Store, uid: string, device: string): void {
  store.run("DELETE FROM signIns WHERE uid = ? AND device = ?", uid, device);
}

/** Why a device's last sign-in has ended, or `undefined`. */
export function revocationOf(store: Store, uid: string, device: string): Revocation | undefined {
  const sql = "SELECT revoked FROM signIns WHERE uid = ? AND device = ? AND revoked <> 0";
  return store.row<{ revoked: Revocation }>(sql, uid, device)?.revoked;
}

/** Ends all sign-ins of an account, except those of the device `but`, if given. */
export function revokeSignIns(store: Store, uid: string, why: Revocation, but = ""): void {
  const sql = "UPDATE signIns SET revoked = ? WHERE uid = ? AND revoked = 0 AND (device <> ? OR ? = '')";
  store.run(sql, why, uid, but, but);
  // Keeps the newest revoked sign-ins, so that these devices can still be told why.
  const newest = "SELECT secret FROM signIns WHERE uid = ? AND revoked <> 0 ORDER BY rowid DESC LIMIT 20";
  store.run(`DELETE FROM signIns WHERE uid = ? AND revoked <> 0 AND secret NOT IN (${newest})`, uid, uid);
}
