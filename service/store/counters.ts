import type { Store } from "./Store";

/** Accounts and guests share one counter, so uids are unique. They stay below 2^35, since that bit marks a screen. */
export function nextUid(store: Store): string {
  return next(store, "uid", 100_000);
}

export function nextCompanyId(store: Store): string {
  return next(store, "company", 1000);
}

/** Numbers for members of address books. */
export function nextMemberIds(store: Store, count: number): string[] {
  const last = Number(next(store, "member", 1000, count));
  return Array.from({ length: count }, (_, at) => String(last - at)).reverse();
}

function next(store: Store, name: string, start: number, count = 1): string {
  return store.together(() => {
    store.run("INSERT OR IGNORE INTO counters (name, last) VALUES (?, ?)", name, start);
    store.run("UPDATE counters SET last = last + ? WHERE name = ?", count, name);
    return String(store.row<{ last: number }>("SELECT last FROM counters WHERE name = ?", name)?.last);
  });
}
