import { isReadableName } from "../../protocol/isNickname";
import { type Account, addAccount, changeAccount, findAccount } from "../store/accounts";
import { personalName } from "../store/companies";
import { takeUpEntries } from "../store/companyBook";
import type { Store } from "../store/Store";

/**
 * Adds an account. If an address book has its number or address, it belongs to that company from the start, and without
 * another name it gets the one that the colleagues know.
 */
export function openAccount(store: Store, facts: Parameters<typeof addAccount>[1]): Account {
  return store.together(() => {
    const { uid } = addAccount(store, facts);
    takeUpEntries(store, uid);
    const account = findAccount(store, uid) as Account;
    const nick = personalName(store, account.comId, uid);
    if (facts.nick || !isReadableName(nick)) return account;
    changeAccount(store, uid, { nick });
    return { ...account, nick };
  });
}
