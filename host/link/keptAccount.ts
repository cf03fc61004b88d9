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
  forget: () => kept.remove("account"),
};
