import { firstNickname } from "../../protocol/isNickname";
import { nextUid } from "./counters";
import type { Store } from "./Store";

export interface Account {
  uid: string;
  /** The calling code of `mobile`. */
  uac: number;
  mobile: string;
  email: string;
  /** Its hash, or "". */
  password: string;
  nick: string;
  images: string;
  comId: string;
  permissionFlag: number;
  /** 1 after a sign-up by phone, until the user has confirmed his name. */
  isNew: 0 | 1;
}

export interface Origins {
  appOrigin: string;
  siteOrigin: string;
}

/** Identifies an account: by its phone number with the calling code, or by its e-mail address. */
export type AccountKey = { uac: number; mobile: string } | { email: string };

/** In characters. All members of a meeting get it, and all colleagues. */
const longestAddress = 2048;

/**
 * Whether a picture is on one of the service's own origins. Another website would learn who looks at it, and so who is
 * in a meeting. "" means no picture.
 */
export function isOwnPicture({ appOrigin, siteOrigin }: Origins, address: string): boolean {
  if (address.length > longestAddress) return false;
  return address === "" || [appOrigin, siteOrigin].some((origin) => address.startsWith(`${origin}/`));
}

/** An account's name for the operator. Its user could have written commands for the terminal into it. */
export function quoted(nick: string): string {
  return `"${nick.replaceAll(/\p{Cc}/gu, " ")}"`;
}

export function findAccount(store: Store, uid: string): Account | undefined {
  return store.row<Account>("SELECT * FROM accounts WHERE uid = ?", uid);
}

/** An Argentine may have two accounts, with the same number written in two ways. Then each way leads to its own. */
export function findAccountBy(store: Store, key: AccountKey): Account | undefined {
  if ("email" in key) return store.row<Account>("SELECT * FROM accounts WHERE email = ?", key.email);
  return store.row<Account>(
    "SELECT * FROM accounts WHERE phone = ?1 OR otherPhone = ?1 ORDER BY phone = ?1 DESC",
    `00${key.uac}${key.mobile}`,
  );
}

/**
 * The forms in which address books may have a number, if an account has it: an Argentine one has two. If each of them has
 * an account of its own, it is a number of its own.
 */
export function formsOf(store: Store, phone: string): string[] {
  const found = store.rows<{ phone: string; otherPhone: string | null }>(
    "SELECT phone, otherPhone FROM accounts WHERE phone = ?1 OR otherPhone = ?1",
    phone,
  );
  if (found.length > 1) return [phone];
  return found.flatMap((account) => [account.phone, account.otherPhone ?? account.phone]);
}

/** Adds an account. It gets a readable name if none is given. */
export function addAccount(store: Store, facts: Partial<Omit<Account, "uid">>): Account {
  return store.together(() => {
    const uid = nextUid(store);
    const account: Account = {
      uid,
      uac: 0,
      mobile: "",
      email: "",
      password: "",
      nick: firstNickname(uid),
      images: "",
      comId: "0",
      permissionFlag: 0,
      isNew: 0,
      ...facts,
    };
    store.insert("accounts", account);
    return account;
  });
}

export function changeAccount(store: Store, uid: string, changes: Partial<Omit<Account, "uid">>): void {
  store.update("accounts", { uid }, changes);
}
