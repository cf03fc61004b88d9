import { KeptValues } from "../../app/platform/storage/KeptValues";
import type { ValueMap } from "../../protocol/values";

/** The secret that signs this device in again, and whom it belongs to. The app never sees the secret. */
export interface KeptAccount {
  signin: string;
  user: ValueMap;
}

const kept = new KeptValues("host");

export const keptAccount = {
  async read(): Promise<KeptAccount | undefined> {
    const text = await kept.get("account");
    return typeof text === "string" ? JSON.parse(text) : undefined;
  },

  write: (account: KeptAccount) => kept.set("account", JSON.stringify(account)),

  /** The same user's newest secret: each sign-in on this device, also in another tab, replaces the one before. */
  async renewed(account: KeptAccount): Promise<KeptAccount> {
    const newest = await keptAccount.read();
    return newest && newest.user.uid === account.user.uid ? newest : account;
  },

  /** Leaves alone whoever has signed in since then. */
  async forget(account: KeptAccount): Promise<void> {
    const newest = await keptAccount.read();
    if (newest?.user.uid === account.user.uid) await kept.remove("account");
  },
};
