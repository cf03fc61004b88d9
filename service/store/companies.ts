import type { Account } from "./accounts";
import { nextId } from "./counters";
import type { Store } from "./Store";

export interface Company {
  comId: string;
  name: string;
  image: string;
  /** Grows with every change of the address book. */
  version: number;
}

/** Somebody in a company's address book. Who has no account yet has the uid "0". */
export interface CompanyMember {
  memberId: string;
  comId: string;
  uid: string;
  name: string;
  mobile: string;
  email: string;
  image: string;
}

export interface Department {
  departmentId: string;
  name: string;
  /** The department above, "0" at the top. */
  father: string;
}

export function addCompany(store: Store, name: string, image = ""): string {
  const comId = nextId(store, "company");
  store.run("INSERT INTO companies (comId, name, image, version) VALUES (?, ?, ?, 1)", comId, name, image);
  return comId;
}

export function findCompany(store: Store, comId: string): Company | undefined {
  return store.row<Company>("SELECT * FROM companies WHERE comId = ?", comId);
}

/** Departments are numbered from 1 within their company. */
export function addDepartment(store: Store, comId: string, name: string, father: string): string {
  const departmentId = String(departmentsOf(store, comId).length + 1);
  const sql = "INSERT INTO departments (comId, departmentId, name, father) VALUES (?, ?, ?, ?)";
  store.run(sql, comId, departmentId, name, father);
  return departmentId;
}

/** Adds somebody to the departments given, or else directly under the company. */
export function addCompanyMember(store: Store, member: Omit<CompanyMember, "memberId">, departments: string[]): void {
  const memberId = nextId(store, "member");
  const { comId, uid, name, mobile, email, image } = member;
  store.run(
    "INSERT INTO companyMembers (memberId, comId, uid, name, mobile, email, image) VALUES (?, ?, ?, ?, ?, ?, ?)",
    ...[memberId, comId, uid, name, mobile, email, image],
  );
  for (const departmentId of departments.length > 0 ? departments : ["0"]) {
    const sql = "INSERT INTO memberships (comId, departmentId, memberId) VALUES (?, ?, ?)";
    store.run(sql, comId, departmentId, memberId);
  }
}

/** Whoever has a company stays in it. Answers whether he belongs to this one now. */
export function enterCompany(store: Store, uid: string, comId: string): boolean {
  return store.run("UPDATE accounts SET comId = ? WHERE uid = ? AND comId IN ('0', ?)", comId, uid, comId) > 0;
}

/** Entries without an account that may be meant for this one: their numbers end as his does. */
export function waitingMembers(store: Store, { mobile, email }: Account): CompanyMember[] {
  return store.rows<CompanyMember>(
    `SELECT * FROM companyMembers WHERE uid = '0'
       AND (? <> '' AND mobile LIKE '%' || ? OR ? <> '' AND lower(email) = ?) ORDER BY rowid`,
    ...[mobile, mobile, email, email],
  );
}

/** Gives an entry to its account, with the meetings to which it has been invited. */
export function linkMember(store: Store, memberId: string, { uid, images }: Account): void {
  store.run("UPDATE companyMembers SET uid = ? WHERE memberId = ?", uid, memberId);
  store.run("UPDATE invitations SET uid = ? WHERE memberId = ?", uid, memberId);
  changePicture(store, uid, images);
}

export function membersOf(store: Store, comId: string): CompanyMember[] {
  return store.rows<CompanyMember>("SELECT * FROM companyMembers WHERE comId = ? ORDER BY rowid", comId);
}

export function companySize(store: Store, comId: string): number {
  return store.row<{ size: number }>("SELECT count(*) size FROM companyMembers WHERE comId = ?", comId)?.size ?? 0;
}

export function departmentsOf(store: Store, comId: string): Department[] {
  return store.rows<Department>("SELECT * FROM departments WHERE comId = ? ORDER BY rowid", comId);
}

/** Who belongs to which department; "0" is the company itself. */
export function membershipsOf(store: Store, comId: string): { departmentId: string; memberId: string }[] {
  return store.rows("SELECT departmentId, memberId FROM memberships WHERE comId = ? ORDER BY rowid", comId);
}

/** How somebody is called in his company's address book. */
export function personalName(store: Store, comId: string, uid: string): string {
  const found = store.row<{ name: string }>("SELECT name FROM companyMembers WHERE comId = ? AND uid = ?", comId, uid);
  return found?.name ?? "";
}

/** A new picture shows in the address book, too. */
export function changePicture(store: Store, uid: string, image: string): void {
  store.run("UPDATE companyMembers SET image = ? WHERE uid = ?", image, uid);
  store.run(
    "UPDATE companies SET version = version + 1 WHERE comId IN (SELECT comId FROM companyMembers WHERE uid = ?)",
    uid,
  );
}
