import { type DBSchema, type IDBPDatabase, openDB } from "idb";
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
export function stores(): Promise<IDBPDatabase<Stores>> {
  opening ??= within(patience, open());
  return opening;
}

function open(): Promise<IDBPDatabase<Stores>> {
  return openDB<Stores>(`kestova ${profile}`, 1, {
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
}
