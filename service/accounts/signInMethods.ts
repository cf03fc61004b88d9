import { tryLater } from "../../protocol/tryLater";
import type { ValueMap } from "../../protocol/values";
import { idOf, type Methods, textOf } from "../calls/Method";
import type { Caller } from "../calls/Service";
import { openAccount } from "../people/openAccount";
import { accountKey, isMobileNumber, isRealNumber, phoneKey } from "../proofs/accountKey";
import { CodeUse } from "../proofs/Codes";
import { type Account, type AccountKey, changeAccount, findAccount, findAccountBy } from "../store/accounts";
import { takeUpEntries } from "../store/companyBook";
import type { Store } from "../store/Store";
import { findSignIn } from "../store/signIns";
import { accountOfSocial } from "../store/socialAccounts";
import { provePassword } from "./provePassword";
import { become, endSignIn, kickOffText, signIn, signOut, userFacts } from "./session";

const refused = (code: number, error: string): ValueMap => ({ code, error });
const unknown = refused(1, "This sign-in is not known");

function signedIn(caller: Caller, account: Account): ValueMap {
  return { code: 0, ...userFacts(account), signin: signIn(caller, account) };
}

/**
 * "0049 …" was once read as a part of the number after the selected calling code. Whoever typed his number like that has
 * his account there, so it gets the right number. If the longer number exists, it is somebody else's, unless it is a
 * mobile number with its own calling code twice.
 */
function misreadAccount(store: Store, key: AccountKey): Account | undefined {
  if (!("uac" in key) || !isMobileNumber(key)) return undefined;
  const typed = `${key.uac}${key.mobile}`;
  const account = store
    // Under +52, +55 and +86, other numbers look misread, too. They were saved with the 1 that Mexicans no longer dial,
    // without the 9 that Brazilians dial now, or as Chinese ones without their own calling code.
    .rows<Account>(
      `SELECT * FROM accounts WHERE mobile IN (?1, '0' || ?1, '00' || ?1)
       AND uac NOT IN (52, 86) AND (uac <> 55 OR length(?1) > 10)`,
      typed,
    )
    .find((one) => one.uac === key.uac || !isRealNumber(one));
  if (!account) return undefined;
  changeAccount(store, account.uid, key);
  takeUpEntries(store, account.uid);
  return findAccount(store, account.uid);
}

/** Signing in to accounts, and out of them. */
export const signInMethods: Methods = {
  smsLoginWithParameters({ callingCode, phoneNum, verificationCode }, caller) {
    const { codes, store } = caller.service;
    const { address, device } = caller.connection;
    const key = phoneKey(textOf(callingCode), textOf(phoneNum));
    const outcome = key ? codes.check(key, CodeUse.signIn, textOf(verificationCode), address, device) : "wrong";
    if (!key || outcome === "wrong") return refused(11, "Wrong code");
    if (outcome === "too soon") return refused(tryLater, "Too many tries");
    if (outcome === "expired") return refused(12, "The code has expired");
    codes.spend(key, CodeUse.signIn, device);
    const known = findAccountBy(store, key) ?? misreadAccount(store, key);
    return signedIn(caller, known ?? openAccount(store, { ...key, isNew: 1 }));
  },

  async accountLogin({ account, password }, caller) {
    const key = accountKey(textOf(account));
    const outcome = key
      ? await provePassword(caller.service, key, textOf(password), caller.connection.address)
      : "wrong";
    if (outcome === "too soon") return { success: false, code: tryLater, message: "Too many tries", data: null };
    if (outcome === "wrong") return { success: false, code: 7, message: "Wrong account or password", data: null };
    return { success: true, code: 0, message: "", data: userFacts(outcome), signin: signIn(caller, outcome) };
  },

  /** Signs in with the secret that the device got at the last sign-in. */
  autoLoginWithParameters({ signin }, { service, connection }) {
    const known = findSignIn(service.store, textOf(signin));
    const account = known && findAccount(service.store, known.uid);
    if (!account) return refused(1, kickOffText(1, connection));
    if (known.revoked) return refused(known.revoked, kickOffText(known.revoked, connection));
    become(service, connection, { uid: account.uid, guest: false, device: known.device });
    return { code: 0, ...userFacts(account), signin: textOf(signin) };
  },

  thirdLoginWithParameters({ platform }, caller) {
    const { settings, store, tickets } = caller.service;
    if (!settings.socialDev) return unknown;
    const social = `${idOf(platform)} ${caller.connection.device}`;
    const account = findAccount(store, accountOfSocial(store, social) ?? "0");
    if (account) return signedIn(caller, account);
    return refused(-16, `${settings.siteOrigin}/bind-phone?ticket=${tickets.social.issue(social)}`);
  },

  creditLogin({ uid, credit }, caller) {
    const owner = caller.service.tickets.credit.use(textOf(credit));
    const account = owner === idOf(uid) ? findAccount(caller.service.store, owner) : undefined;
    return account ? signedIn(caller, account) : unknown;
  },

  getOptWithParameters(_, { service, connection }) {
    const { identity } = connection;
    const mayGetOne = identity && !identity.guest && service.mayGetTickets.take(identity.uid);
    return mayGetOne ? { opt: service.tickets.login.issue(identity.uid) } : {};
  },

  /** The secret tells who signs out: after a time offline, this connection may not be signed in. */
  logoutWithParameters({ signin }, { service, connection }) {
    const { identity } = connection;
    const ended = findSignIn(service.store, textOf(signin)) ?? (identity?.guest ? undefined : identity);
    if (!ended || identity?.uid === ended.uid) signOut(service, connection);
    if (ended) endSignIn(service, ended);
    return null;
  },
};
