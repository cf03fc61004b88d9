import type { Store } from "./Store";

export interface Company {
  comId: string;
  name: string;
  image: string;
  /** Grows with every change of the address book. */
  version: number;
}

/** A person in a company's address book. The uid is "0" as long as he has no account. */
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

export function findCompany(store: Store, comId: string): Company | undefined {
  return store.row<Company>("SELECT * FROM companies WHERE comId = ?", comId);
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

/** A user's name in his company's address book. */
export function personalName(store: Store, comId: string, uid: string): string {
  const found = store.row<{ name: string }>("SELECT name FROM companyMembers WHERE comId = ? AND uid = ?", comId, uid);
  return found?.name ?? "";
}

/** Changes a user's picture in the address books. */
export function changePicture(store: Store, uid: string, image: string): void {
  store.run("UPDATE companyMembers SET image = ? WHERE uid = ?", image, uid);
  renewBooks(store, uid);
}

/** Makes phones reload the address books that contain the account. */
export function renewBooks(store: Store, uid: string): void {
  const sql =
    "UPDATE companies SET version = version + 1 WHERE comId IN (SELECT comId FROM companyMembers WHERE uid = ?)";
  store.run(sql, uid);
}
