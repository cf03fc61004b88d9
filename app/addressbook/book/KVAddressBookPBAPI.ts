import type { SqlValue } from "sql.js";
import { UserGroup } from "../../../protocol/catalogue";
import type { QueryCompanyMemberInfosRes } from "../../../protocol/generated/usergroup_pb";
import { KVLogger } from "../../core/log/KVLogger";
import { SqliteFile } from "../../platform/storage/SqliteFile";
import { send, toRefusal } from "../../requests/send";
import {
  buildAddressBook,
  type DepartmentRow,
  type DeptMemberInfoModel,
  type KVAddressBookBean,
  type RelationRow,
} from "./KVAddressBookModel";
import { storedBook } from "./storedBook";

const tag = "KVAddressBookPBModel";

const tables = [
  "CREATE TABLE dept_info_table (departmentId INTEGER PRIMARY KEY, version INTEGER, companyId INTEGER, departmentName TEXT, fatherDeptId INTEGER)",
  "CREATE TABLE dept_member_relation_table (memberId INTEGER , version INTEGER,departmentId INTEGER, companyId INTEGER,PRIMARY KEY (memberId,departmentId))",
  "CREATE TABLE dept_member_info_table (memberId INTEGER PRIMARY KEY, version INTEGER,companyId INTEGER, uid INTEGER, name TEXT, mobile TEXT, email TEXT, image TEXT)",
  "CREATE TABLE company_info_table (companyId INTEGER PRIMARY KEY, version INTEGER,companySize INTEGER,  companyName TEXT, companyLogo TEXT)",
];

/** Loads the company's address book from the server, stores it on the device, and reads it from there. */
export const KVAddressBookPBAPI = {
  /** Never rejects. Result code 0 means a new book; with any other, keep the stored one. */
  async vmtgGrpmgrGetBookAddress(companyId: string, version: bigint): Promise<QueryCompanyMemberInfosRes> {
    const called = UserGroup.vmtgGrpmgrGetBookAddress;
    const answer = await send(called, { companyId, version }).catch(toRefusal(called));
    const { rescode, deptInfos, memberInfos } = answer;
    const counts = `${deptInfos?.deptInfo.length ?? 0} departments, ${memberInfos?.memberInfo.length ?? 0} members`;
    KVLogger.logInfo(`${called.name}: code ${rescode}, version ${answer.version}, ${counts}`, tag);
    return answer;
  },

  /** Returns the book of the answer, even if the device has no space to store it. */
  async writeLocalDb(companyId: string, answer: QueryCompanyMemberInfosRes): Promise<KVAddressBookBean | undefined> {
    const file = await SqliteFile.open(storedBook.name);
    try {
      await write(file, companyId, answer).catch((error) => {
        KVLogger.logError(`The address book is not kept: ${error}`, tag);
      });
      return read(file, companyId);
    } finally {
      file.close();
    }
  },

  /** The stored book, if it is this company's. */
  async reduce(companyId: string): Promise<KVAddressBookBean | undefined> {
    const file = await SqliteFile.open(storedBook.name);
    try {
      return read(file, companyId);
    } finally {
      file.close();
    }
  },
};

/** Replaces the stored book in one transaction. The file holds only one company. */
function write(file: SqliteFile, companyId: string, answer: QueryCompanyMemberInfosRes): Promise<void> {
  const version = String(answer.version);
  const { deptInfo = [] } = answer.deptInfos ?? {};
  const { deptMemberInfo = [] } = answer.deptMemberInfos ?? {};
  const { memberInfo = [] } = answer.memberInfos ?? {};
  const { name = "", image = "" } = answer.companyInfo ?? {};
  return file.write((run) => {
    const insert = (table: string, columns: string, rows: SqlValue[][]) => {
      const places = columns.replaceAll(/\w+/g, "?");
      run(
        `INSERT OR REPLACE INTO ${table} (companyId, version, ${columns}) VALUES (?, ?, ${places})`,
        rows.map((row) => [companyId, version, ...row]),
      );
    };
    for (const table of tables) {
      run(`DROP TABLE IF EXISTS ${table.split(" ")[2]}`);
      run(table);
    }
    insert("company_info_table", "companySize, companyName, companyLogo", [[memberInfo.length, name, image]]);
    insert(
      "dept_info_table",
      "departmentId, departmentName, fatherDeptId",
      deptInfo.map(({ departmentId, departmentName, fatherDeptId }) => [departmentId, departmentName, fatherDeptId]),
    );
    insert(
      "dept_member_relation_table",
      "departmentId, memberId",
      deptMemberInfo.map(({ departmentId, memberId }) => [departmentId, memberId]),
    );
    insert(
      "dept_member_info_table",
      "memberId, uid, name, mobile, email, image",
      memberInfo.map(({ memberId, uid, name, mobile, email, image }) => [memberId, uid, name, mobile, email, image]),
    );
  });
}

function read(file: SqliteFile, companyId: string): KVAddressBookBean | undefined {
  const isNew = file.query("SELECT name FROM sqlite_master WHERE name = 'company_info_table'").length === 0;
  if (isNew) return undefined;
  /** In the order of the ids. The relations have no single id, so they come in the order in which they were stored. */
  const rows = <Row>(table: string, ids: readonly string[], others: string): Row[] => {
    const sql = `SELECT ${ids.map(exact).join(", ")}, ${others} FROM ${table} WHERE companyId = ? ORDER BY rowid`;
    const found = file.query(sql, [companyId]);
    for (const row of found) for (const id of ids) row[id] = String(row[id]);
    return found as Row[];
  };
  const [company] = rows<{ version: string; companySize: number; companyName: string; companyLogo: string }>(
    "company_info_table",
    ["version"],
    "companySize, companyName, companyLogo",
  );
  return (
    company &&
    buildAddressBook(
      { ...company, companyId, version: BigInt(company.version) },
      rows<DepartmentRow>("dept_info_table", ["departmentId", "fatherDeptId"], "departmentName"),
      rows<DeptMemberInfoModel>("dept_member_info_table", ["memberId", "uid"], "name, mobile, email, image"),
      rows<RelationRow>("dept_member_relation_table", ["departmentId", "memberId"], "companyId"),
    )
  );
}

/** Reads an id as a number if that loses no digits, else as a text, which takes several times as long. */
function exact(id: string): string {
  return `CASE WHEN ${id} <= ${Number.MAX_SAFE_INTEGER} THEN ${id} ELSE CAST(${id} AS TEXT) END ${id}`;
}
