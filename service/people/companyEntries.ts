import { accountKey } from "../proofs/accountKey";
import { type Account, addAccount, findAccount, findAccountBy } from "../store/accounts";
import { type CompanyMember, enterCompany, linkMember, waitingMembers } from "../store/companies";
import type { Store } from "../store/Store";

/** Adds an account. Whoever a company waits for belongs to it from the start. */
export function openAccount(store: Store, facts: Parameters<typeof addAccount>[1]): Account {
  return store.together(() => {
    const { uid } = addAccount(store, facts);
    takeUpEntries(store, uid);
    return findAccount(store, uid) as Account;
  });
}

/**
 * Somebody has got his number or address. Where a company's address book has him by it, the entry becomes his, with its
 * invitations. Whoever has a company stays in it.
 */
export function takeUpEntries(store: Store, uid: string): void {
  const account = findAccount(store, uid);
  if (!account) return;
  for (const member of waitingMembers(store, account)) {
    if (ownerOf(store, member)?.uid === uid && enterCompany(store, uid, member.comId)) {
      linkMember(store, member.memberId, account);
    }
  }
}

/** The account that bears the number or address. The same digits in another country are somebody else's. */
export function ownerOf(store: Store, { mobile, email }: Pick<CompanyMember, "mobile" | "email">): Account | undefined {
  return [mobile, email]
    .map((name) => accountKey(name))
    .map((key) => key && findAccountBy(store, key))
    .find((account) => account !== undefined);
}
