import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { profile } from "../address";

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

/** The profile's database. It opens at the first use, and anew if the browser has closed it. */
export function stores(): Promise<IDBPDatabase<Stores>> {
  opening ??= openDB<Stores>(`kestova ${profile}`, 1, {
    upgrade(database) {
      for (const name of ["preferences", "host", "files"] as const) database.createObjectStore(name);
    },
    terminated() {
      opening = undefined;
    },
  });
  return opening;
}
