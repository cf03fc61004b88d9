import type { Service } from "../calls/Service";
import { keyText } from "../proofs/accountKey";
import { isPassword } from "../proofs/passwords";
import { type Account, type AccountKey, findAccountBy } from "../store/accounts";

/** Returns the account, or why the password is refused. Only wrong tries count against the limit of an address. */
export async function provePassword(
  { store, wrongTries, passwordChecks }: Service,
  account: AccountKey,
  password: string,
  address: string,
): Promise<Account | "wrong" | "too soon"> {
  const tried = `${address} ${keyText(account)}`;
  // Counted before the check, since more tries may come from the same address during it.
  if (!wrongTries.account.take(tried)) return "too soon";
  const outcome = await passwordChecks.run(address, async () => {
    if (!wrongTries.allAccounts.hasLeft(address)) return "too soon";
    const stored = findAccountBy(store, account)?.password ?? "";
    const isRight = await isPassword(password, stored);
    // The password may have changed during the check.
    const found = findAccountBy(store, account);
    if (isRight && found?.password === stored) return found;
    wrongTries.allAccounts.count(address);
    return "wrong";
  });
  if (outcome !== "wrong") wrongTries.account.giveBack(tried);
  return outcome;
}
