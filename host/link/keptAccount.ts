import { KeptValues } from "../../app/platform/storage/KeptValues";
import type { ValueMap } from "../../protocol/values";

/** The secret that signs this device in again, and its user. The app never sees the secret. */
export interface KeptAccount {
  signin: string;
  user: ValueMap;
}

const kept = new KeptValues("host");
const leaving = "signed out";

export const keptAccount = {
  async read(): Promise<KeptAccount | undefined> {
    const text = await kept.get("account");
    return typeof text === "string" ? JSON.parse(text) : undefined;
  },

  write: (account: KeptAccount) => kept.set("account", JSON.stringify(account)),

  /** The same user's newest secret: each sign-in on this device, also in another tab, replaces the previous one. */
  async renewed(account: KeptAccount): Promise<KeptAccount> {
    const newest = await keptAccount.read();
    return newest && newest.user.uid === account.user.uid ? newest : account;
  },

  /** Keeps a newer sign-in, even one of the same user. */
  async forget({ signin }: KeptAccount): Promise<void> {
    const newest = await keptAccount.read();
    if (newest?.signin === signin) await kept.remove("account");
  },

  /** The secret of a user who has signed out, until the service knows of it. */
  async leaving(): Promise<string | undefined> {
    const signin = await kept.get(leaving);
    return typeof signin === "string" ? signin : undefined;
  },
  leave: (signin: string) => kept.set(leaving, signin),
  hasLeft: () => kept.remove(leaving),
};
