import type { Log } from "./ground/log";
import { accountKey } from "./proofs/accountKey";
import { type AccountKey, changeAccount, findAccountBy } from "./store/accounts";
import type { CompanyMember } from "./store/companies";
import type { Listed } from "./store/companyBook";
import { hasPlans } from "./store/meetings";
import type { Store } from "./store/Store";
import { revokeSignIns } from "./store/signIns";

type Line = Pick<Listed, "name" | "mobile" | "formerly">;

/**
 * The lines with a `formerly` that the last address book did not have. Older ones stay in the file, where they must not
 * take the account of the number's next owner.
 */
export function renumbered<One extends Line>(last: CompanyMember[], lines: One[]): One[] {
  const isKnown = ({ mobile, formerly }: Line) =>
    last.some((one) => one.mobile === mobile && one.formerly === formerly);
  return lines.filter((line) => line.formerly && !isKnown(line));
}

/** The lines with the numbers that their people had in the last address book, which recognises them by it. */
export function withFormerNumbers<One extends Line>(last: CompanyMember[], lines: One[]): One[] {
  const changed = new Set(renumbered(last, lines));
  const given = new Map([...changed].map(({ name, formerly }) => [formerly, name]));
  return lines.map((line) => {
    if (changed.has(line)) return { ...line, mobile: line.formerly };
    const former = given.get(line.mobile);
    if (former === undefined) return line;
    if (last.some(({ name, mobile }) => name === line.name && mobile === line.mobile))
      throw new Error(`"${former}" cannot have had the number "${line.mobile}": it is the number of "${line.name}"`);
    return { ...line, mobile: "" };
  });
}

const noNumber = { uac: 0, mobile: "" };
const keyOf = (number: string) => accountKey(number) as AccountKey;

/**
 * Gives the accounts of people with another number this number. They may have exchanged numbers with each other, or have
 * signed in with the new number before: that newer account is given up, unless there are meetings in it.
 */
export function keepAccounts(store: Store, comId: string, lines: Line[], tell: Log): void {
  const moves = lines.flatMap(({ name, mobile, formerly }) => {
    const account = findAccountBy(store, keyOf(formerly));
    if (account) return [{ name, mobile, account }];
    tell(`"${name}" has no account to keep: nobody has signed in with "${formerly}"`);
    return [];
  });
  for (const { account } of moves) changeAccount(store, account.uid, noNumber);
  for (const { name, mobile, account } of moves) {
    const newer = findAccountBy(store, keyOf(mobile));
    if ([account, newer].some((one) => one && one.comId !== "0" && one.comId !== comId))
      throw new Error(`"${name}" cannot keep an account: one with this or the former number is in another company`);
    if (newer && hasPlans(store, newer.uid))
      throw new Error(
        `"${name}" cannot keep the former account: there are meetings of a newer one with "${mobile}". Cancel them, or leave out "formerly"`,
      );
    if (newer) {
      tell(`"${name}" has the former account again. A newer one with "${mobile}" has lost this number`);
      changeAccount(store, newer.uid, noNumber);
      // Its owner signs in again. Whoever still uses the former account may be the next owner of the former number.
      for (const { uid } of [newer, account]) revokeSignIns(store, uid, 100);
    }
    changeAccount(store, account.uid, keyOf(mobile));
  }
}
