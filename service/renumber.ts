import { checkedKey, keyText, savedKey } from "./proofs/accountKey";
import { type AccountKey, changeAccount, findAccountBy, formsOf, quoted } from "./store/accounts";
import { followExchange } from "./store/companyBook";
import type { Store } from "./store/Store";
import { revokeSignIns } from "./store/signIns";

/**
 * Gives the account with the number `from` the number `to`, also in address books. If `to` has an account, this one gets
 * `from`: nobody loses an account. Returns who has which number now.
 */
export function renumber(store: Store, from: string, to: string): string {
  const [former, next] = [readNumber(from, savedKey), readNumber(to, checkedKey)];
  return store.together(() => {
    const [account, other] = [findAccountBy(store, former), findAccountBy(store, next)];
    const done = other ? `, and ${quoted(other.nick)} has "${to}" already` : "";
    if (!account) throw new Error(`There is no account with "${from}"${done}`);
    if (account.uid === other?.uid) throw new Error(`"${from}" and "${to}" are the same number`);
    if (other && account.comId !== "0" && !["0", account.comId].includes(other.comId))
      throw new Error(`"${to}" is the number of ${quoted(other.nick)} in another company. Remove it there first`);
    // Known only while an account has the number.
    const formerForms = formsOf(store, keyText(former));
    const moves = [{ ...account, key: next }];
    if (other) moves.push({ ...other, key: former });
    for (const { uid } of moves) {
      changeAccount(store, uid, { uac: 0, mobile: "" });
      // The next owner of a number may be signed in to the account of the last one.
      revokeSignIns(store, uid, 1);
    }
    for (const { uid, key } of moves) changeAccount(store, uid, key);
    const nextForms = formsOf(store, keyText(next));
    followExchange(store, moves, [keyText(former), ...formerForms], [keyText(next), ...nextForms]);
    const told = moves.map(({ nick, key }) => `${quoted(nick)} has the number "${keyText(key)}" now`);
    if (other) told.push("They have changed places. The same command again would undo it");
    return told.join("\n");
  });
}

function readNumber(written: string, read: (written: string) => AccountKey): { uac: number; mobile: string } {
  const key = read(written);
  if ("email" in key) throw new Error(`"${written}" is not a phone number`);
  return key;
}
