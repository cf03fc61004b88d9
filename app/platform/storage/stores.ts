import { type DBSchema, type IDBPDatabase, openDB, unwrap } from "idb";
import { profile } from "../address";
import { within } from "../within";

/** What one key may hold among the preferences. */
export type Preference = string | boolean | number | readonly string[];

interface Stores extends DBSchema {
  preferences: { key: string; value: Preference };
  /** What the phone's own parts remember, out of the app's reach. */
  host: { key: string; value: Preference };
  /** Each file in the pieces in which it was written, by path and number. */
  files: { key: [path: string, piece: number]; value: Uint8Array };
}

let opening: Promise<IDBPDatabase<Stores>> | undefined;

/** Milliseconds after which a database that does not answer counts as refused, until the page is loaded anew. */
const patience = 10_000;

/** The profile's database. It opens at the first use, and anew if the browser has closed it. */
export async function stores(): Promise<IDBPDatabase<Stores>> {
  await untilBack;
  opening ??= within(patience, open());
  return opening;
}

/** Pending while the browser keeps a page that was left. */
let untilBack: Promise<void> | undefined;
const underWay = new Set<IDBTransaction>();

// Safari keeps such a page as it stands. A transaction that is under way would never end, and lock out the next page.
globalThis.window?.addEventListener("pagehide", ({ persisted }) => {
  if (!persisted) return;
  untilBack = new Promise((resolve) => window.addEventListener("pageshow", () => resolve(), { once: true }));
  for (const transaction of underWay) {
    try {
      transaction.abort();
    } catch {
      // It has all that it needs to end.
    }
  }
});

function followTransactions(database: IDBDatabase): void {
  const begin = database.transaction.bind(database);
  database.transaction = (...choices) => {
    const transaction = begin(...choices);
    underWay.add(transaction);
    for (const end of ["complete", "abort"]) transaction.addEventListener(end, () => underWay.delete(transaction));
    return transaction;
  };
}

async function open(): Promise<IDBPDatabase<Stores>> {
  const database = await openDB<Stores>(`kestova ${profile}`, 1, {
    upgrade(database) {
      for (const name of ["preferences", "host", "files"] as const) database.createObjectStore(name);
    },
    /** A newer version of the app, in another tab, waits for this one to let go. */
    blocking(_current, _blocked, { target }) {
      (target as IDBDatabase).close();
      opening = undefined;
    },
    terminated() {
      opening = undefined;
    },
  });
  followTransactions(unwrap(database));
  return database;
}
