import { type CompanyMember, type Department, membersOf, renewBooks } from "./companies";
import { nextCompanyId, nextMemberIds } from "./counters";
import type { Store } from "./Store";

/** A company's address book. Numbers and addresses have the format of `keyText`. */
export interface CompanyBook {
  name: string;
  image: string;
  departments: Department[];
  members: Listed[];
}

export interface Listed extends Pick<CompanyMember, "memberId" | "name" | "mobile" | "email"> {
  /** The ids of his departments, "0" for the company itself. */
  departments: string[];
}

/** The first version is the time: phones may still know a company with the same id from a former database. */
export function addCompany(store: Store): string {
  const comId = nextCompanyId(store);
  store.insert("companies", { comId, name: "", image: "", version: Date.now() });
  return comId;
}

/**
 * What members of the last book are recognised by, the surest first. Names come before numbers alone, since people get
 * other numbers, also those of colleagues.
 */
const traits = [
  { by: "mobile", needsName: true },
  { by: "email", needsName: true },
  { by: "name", needsName: false },
  { by: "mobile", needsName: false },
  { by: "email", needsName: false },
] as const;

/** Gives ids to the members of a book. Members who stay in the company keep theirs, since invitations refer to them. */
export function giveMemberIds(store: Store, comId: string, members: Omit<Listed, "memberId">[]): Listed[] {
  const kept = new Map<object, string>();
  let left = membersOf(store, comId);
  const formerNames = new Set(left.map(({ name }) => name));
  const lastingNames = new Set(members.map(({ name }) => name).filter((name) => formerNames.has(name)));
  for (const { by, needsName } of traits) {
    const known = new Map(left.map((former) => [former[by], former]));
    for (const member of members) {
      const former = known.get(member[by]);
      if (!former || !member[by] || kept.has(member)) continue;
      if (needsName && !isSameName(member.name, former.name, lastingNames)) continue;
      kept.set(member, former.memberId);
      known.delete(member[by]);
    }
    const taken = new Set(kept.values());
    left = left.filter(({ memberId }) => !taken.has(memberId));
  }
  const added = nextMemberIds(store, members.length - kept.size).values();
  return members.map((member) => ({ ...member, memberId: kept.get(member) ?? added.next().value ?? "" }));
}

/**
 * When another Ann comes, "Ann" may become "Ann (Sales)", and "Ann" again when the other one leaves. But if both books
 * have an "Ann (Sales)", she is the same in both, and no other Ann.
 */
function isSameName(name: string, former: string, lastingNames: Set<string>): boolean {
  const [longer, shorter] = name.length < former.length ? [former, name] : [name, former];
  const words = wordsOf(longer);
  return name === former || (!lastingNames.has(longer) && wordsOf(shorter).every((word) => words.includes(word)));
}

/** "王伟（销售）" and "王伟B" have two words. "王伟明" is one word, and so another person than "王伟". */
const wordsOf = (name: string): string[] =>
  name.match(/[\p{Script=Latin}\p{M}]+|(?:(?!\p{Script=Latin})[\p{L}\p{M}])+/gu) ?? [];

/** Replaces a company's address book. */
export function writeBook(store: Store, comId: string, { name, image, departments, members }: CompanyBook): void {
  for (const table of ["departments", "companyMembers", "memberships"]) {
    store.run(`DELETE FROM ${table} WHERE comId = ?`, comId);
  }
  store.insertAll(
    "departments",
    ["comId", "departmentId", "name", "father"],
    departments.map(({ departmentId, name, father }) => [comId, departmentId, name, father]),
  );
  store.insertAll(
    "companyMembers",
    ["memberId", "comId", "uid", "name", "mobile", "email", "image"],
    members.map((one) => [one.memberId, comId, "0", one.name, one.mobile, one.email, ""]),
  );
  store.insertAll(
    "memberships",
    ["comId", "departmentId", "memberId"],
    members.flatMap(({ memberId, departments }) => departments.map((departmentId) => [comId, departmentId, memberId])),
  );
  store.run("DELETE FROM invitations WHERE memberId NOT IN (SELECT memberId FROM companyMembers UNION SELECT '0')");
  store.run("UPDATE companies SET name = ?, image = ?, version = version + 1 WHERE comId = ?", name, image, comId);
  linkMembers(store, "m.comId", comId);
  followNumbers(store, "comId", comId);
}

/** Links an account that has got a number or address to the entries with it in address books. */
export function takeUpEntries(store: Store, uid: string): void {
  store.together(() => {
    if (linkMembers(store, "a.uid", uid) === 0) return;
    followNumbers(store, "uid", uid);
    renewBooks(store, uid);
  });
}

/** All forms of a phone number, first the one to write. */
type Forms = [string, ...string[]];

/**
 * Updates address books after accounts have exchanged two numbers. Where nobody has the former number, the company has
 * changed its list already.
 */
export function followExchange(store: Store, accounts: { uid: string }[], former: Forms, next: Forms): void {
  const listed = "SELECT * FROM companyMembers WHERE mobile IN (SELECT value FROM json_each(?))";
  const entries = store.rows<CompanyMember>(listed, JSON.stringify([...former, ...next]));
  for (const comId of new Set(entries.map((entry) => entry.comId))) {
    // If a company has both forms of a number, the other one is a colleague's.
    const entryWith = (forms: Forms) =>
      forms.flatMap((form) => entries.filter((entry) => entry.comId === comId && entry.mobile === form))[0];
    const [giver, taker] = [entryWith(former), entryWith(next)];
    if (!giver) continue;
    if (taker) store.update("companyMembers", { memberId: taker.memberId }, { mobile: former[0] });
    store.update("companyMembers", { memberId: giver.memberId }, { mobile: next[0] });
  }
  for (const { uid } of accounts) store.run("UPDATE companyMembers SET uid = '0' WHERE uid = ?", uid);
  for (const { uid } of accounts) {
    linkMembers(store, "a.uid", uid);
    followNumbers(store, "uid", uid);
    renewBooks(store, uid);
  }
}

/** Links entries in address books to the accounts with their number or address. Returns how many were linked. */
function linkMembers(store: Store, whose: "m.comId" | "a.uid", id: string): number {
  let linked = 0;
  // A person may have two accounts: the one that is in the company already comes first.
  for (const first of ["a.comId = m.comId", "true"]) {
    for (const bears of ["a.phone = m.mobile", "a.otherPhone = m.mobile", "a.email <> '' AND a.email = m.email"]) {
      linked += store.run(
        `UPDATE companyMembers AS m SET uid = a.uid, image = a.images FROM accounts AS a
         WHERE m.uid = '0' AND ${bears} AND ${first} AND ${whose} = ?`,
        id,
      );
    }
  }
  return linked;
}

/**
 * Updates invitations and companies for the accounts that have the numbers now. A user in several address books belongs
 * to the first company, and stays there.
 */
function followNumbers(store: Store, of: "comId" | "uid", id: string): void {
  store.run(
    `UPDATE OR REPLACE invitations AS i SET uid = m.uid FROM companyMembers AS m
     WHERE m.memberId = i.memberId AND m.uid <> i.uid AND m.${of} = ?`,
    id,
  );
  store.run(
    `UPDATE accounts AS a SET comId = coalesce(
       (SELECT comId FROM companyMembers WHERE uid = a.uid ORDER BY comId = a.comId DESC, rowid LIMIT 1), '0')
     WHERE ${of} = ?1 OR uid IN (SELECT uid FROM companyMembers WHERE ${of} = ?1)`,
    id,
  );
}
