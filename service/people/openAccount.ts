import { type Account, addAccount, findAccount } from "../store/accounts";
import { takeUpEntries } from "../store/companyBook";
import type { Store } from "../store/Store";

/** Adds an account. If an address book has its number or address, it belongs to that company from the start. */
export function openAccount(store: Store, facts: Parameters<typeof addAccount>[1]): Account {
  return store.together(() => {
    const { uid } = addAccount(store, facts);
    takeUpEntries(store, uid);
    return findAccount(store, uid) as Account;
  });
}
