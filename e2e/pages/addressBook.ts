import startSql from "sql.js";
import program from "sql.js/dist/sql-wasm-browser.wasm?url";
import { KVAddressBookPBAPI } from "../../app/addressbook/book/KVAddressBookPBAPI";
import { files } from "../../app/platform/storage/files";

/** Reads the content of the address book, as stored in the file. */
const queries = [
  "SELECT version, companySize, companyName, companyLogo FROM company_info_table",
  "SELECT departmentId, departmentName, fatherDeptId FROM dept_info_table",
  "SELECT memberId, uid, name, mobile, email, image FROM dept_member_info_table",
  "SELECT departmentId, memberId FROM dept_member_relation_table",
];

/** The stored address book, read by the app's own code and by the library alone. */
const addressBook = {
  read: (companyId: string) => KVAddressBookPBAPI.reduce(companyId),
  async query(): Promise<void> {
    const { Database } = await startSql({ locateFile: () => program });
    const database = new Database(await files.read("/databases/kv_address_book.db"));
    for (const query of queries) database.exec(query);
    database.close();
  },
};

declare global {
  interface Window {
    addressBook: typeof addressBook;
  }
}

window.addressBook = addressBook;
