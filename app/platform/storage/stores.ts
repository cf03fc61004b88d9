import { type DBSchema, type IDBPDatabase, openDB, unwrap } from "idb";
import { profile } from "../address";
import { within } from "../within";

/** The value of one preference. */
export type Preference = string | boolean | number | readonly string[];

interface Stores extends DBSchema {
  preferences: { key: string; value: Preference };
  /** Values of the host, which the app cannot reach. */
  host: { key: string; value: Preference };
  /** Each file in the pieces in which it was written, by path and number. */
  files: { key: [path: string, piece: number]; value: Uint8Array };
}

let opening: Promise<IDBPDatabase<Stores>> | undefined;

/** In milliseconds. A database that takes longer to open counts as refused, until the page is reloaded. */
const patience = 10_000;

/** The profile's database. It opens at the first use, and again if the browser has closed it. */
export async function stores(): Promise<IDBPDatabase<Stores>> {
  await untilBack;
  opening ??= within(patience, open());
  return opening;
}

/** Pending while the user has left the page and the browser keeps it for a return. */
let untilBack: Promise<void> | undefined;
const underWay = new Set<IDBTransaction>();

// Safari freezes such a page. An open transaction would never end, and would block the next page.
globalThis.window?.addEventListener("pagehide", ({ persisted }) => {
  if (!persisted) return;
  untilBack = new Promise((resolve) => window.addEventListener("pageshow", () => resolve(), { once: true }));
  for (const transaction of underWay) {
    try {
      transaction.abort();
    } catch {
      // The transaction is already committing.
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
    /** A newer version of the app in another tab waits until this one closes the database. */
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
