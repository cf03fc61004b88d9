import type { Service } from "../calls/Service";
import { keyText } from "../proofs/accountKey";
import { isPassword } from "../proofs/passwords";
import { type Account, type AccountKey, findAccountBy } from "../store/accounts";

/** The account that the password opens, or why none does. Only wrong tries count against the limit of an address. */
export async function provePassword(
  { store, wrongTries, passwordChecks }: Service,
  account: AccountKey,
  password: string,
  address: string,
): Promise<Account | "wrong" | "too soon"> {
  const tried = `${address} ${keyText(account)}`;
  // Taken before the check: meanwhile others may come in from the same address.
  if (!wrongTries.account.take(tried)) return "too soon";
  const [isRight, checked] = await passwordChecks.run(address, async () => {
    const stored = findAccountBy(store, account)?.password ?? "";
    return [await isPassword(password, stored), stored];
  });
  if (isRight) wrongTries.account.giveBack(tried);
  // It may have been changed during the check.
  const found = findAccountBy(store, account);
  return isRight && found?.password === checked ? found : "wrong";
}
