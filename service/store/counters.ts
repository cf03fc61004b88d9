import type { Store } from "./Store";

/** Uids of accounts and guests come from one counter, so that nobody shares one. They stay below 2^35: that bit marks a screen. */
export function nextUid(store: Store): string {
  return next(store, "uid", 100_000);
}

/** Numbers for companies and the members of address books. */
export function nextId(store: Store, name: "company" | "member"): string {
  return next(store, name, 1000);
}

function next(store: Store, name: string, start: number): string {
  return store.together(() => {
    store.run("INSERT OR IGNORE INTO counters (name, last) VALUES (?, ?)", name, start);
    store.run("UPDATE counters SET last = last + 1 WHERE name = ?", name);
    return String(store.row<{ last: number }>("SELECT last FROM counters WHERE name = ?", name)?.last);
  });
}
