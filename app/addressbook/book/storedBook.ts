import { SqliteFile } from "../../platform/storage/SqliteFile";

/** The file that keeps the address book on the device. The first page deletes it without loading the other code. */
export const storedBook = {
  name: "kv_address_book.db",
  remove: () => SqliteFile.remove(storedBook.name),
};
