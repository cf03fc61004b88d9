import { checkedKey, keyText } from "./proofs/accountKey";
import { changeAccount, findAccountBy } from "./store/accounts";
import { followExchange } from "./store/companyBook";
import type { Store } from "./store/Store";
import { revokeSignIns } from "./store/signIns";

/**
 * Gives the account with the number `from` the number `to`, also in address books. If `to` has an account, this one gets
 * `from`: nobody loses an account. Returns who has which number now.
 */
export function renumber(store: Store, from: string, to: string): string {
  const [former, next] = [readNumber(from), readNumber(to)];
  return store.together(() => {
    const account = findAccountBy(store, former);
    if (!account) throw new Error(`There is no account with "${from}"`);
    const other = findAccountBy(store, next);
    if (other && account.comId !== "0" && !["0", account.comId].includes(other.comId))
      throw new Error(`"${to}" is the number of "${other.nick}" in another company`);
    const moves = [{ ...account, key: next }];
    if (other) moves.push({ ...other, key: former });
    for (const { uid } of moves) {
      changeAccount(store, uid, { uac: 0, mobile: "" });
      // The next owner of a number may be signed in to the account of the last one.
      revokeSignIns(store, uid, 1);
    }
    for (const { uid, key } of moves) changeAccount(store, uid, key);
    followExchange(store, moves, keyText(former), keyText(next));
    return moves.map(({ nick, key }) => `"${nick}" has the number "${keyText(key)}" now`).join("\n");
  });
}

function readNumber(written: string): { uac: number; mobile: string } {
  const key = checkedKey(written);
  if ("email" in key) throw new Error(`"${written}" is not a phone number`);
  return key;
}
