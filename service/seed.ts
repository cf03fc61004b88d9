import { randomBytes, randomInt } from "node:crypto";
import { isValidPhoneNumber } from "libphonenumber-js/max";
import type { Temporal } from "temporal-polyfill";
import { meeting_cycle } from "../protocol/generated/global_pb";
import { isNickname, longestName, longestNickname } from "../protocol/isNickname";
import { textLimits } from "../protocol/textLimits";
import { checkSeed } from "./checkSeed";
import { keepAccounts, renumbered, withFormerNumbers } from "./formerNumbers";
import type { Log } from "./ground/log";
import { openAccount } from "./people/openAccount";
import { accountKey, keyText } from "./proofs/accountKey";
import { hashPassword } from "./proofs/passwords";
import { type Account, type AccountKey, findAccountBy } from "./store/accounts";
import { clockAt, timeText } from "./store/clock";
import { membersOf } from "./store/companies";
import { addCompany, type CompanyBook, giveMemberIds, writeBook } from "./store/companyBook";
import { barDevice } from "./store/guests";
import { inviteAccount } from "./store/invitations";
import { addMeeting } from "./store/meetings";
import type { Store } from "./store/Store";
import { openTemplate } from "./store/templates";

/**
 * Accounts, companies and meetings to start with. Keys are names within the file; passwords are generated. A company
 * that was seeded before gets a new address book, and members who are not in it leave the company.
 */
export interface Seed {
  accounts?: ({ key: string; nick?: string; permissionFlag?: number } & ({ mobile: string } | { email: string }))[];
  companies?: {
    key: string;
    name: string;
    /** The address of its logo. */
    image?: string;
    departments?: { key: string; name: string; parent?: string }[];
    /**
     * Without departments, members belong directly to the company. `account` is a key of this file. Other accounts are
     * found by number or address, also if they sign up later. With `formerly`, his former number, somebody keeps his
     * account.
     */
    members?: {
      name: string;
      account?: string;
      mobile?: string;
      formerly?: string;
      email?: string;
      departments?: string[];
    }[];
  }[];
  meetings?: {
    key: string;
    organiser: string;
    title: string;
    /** From now on: "+90m", "+2h" or "+1d". */
    begin: string;
    minutes: number;
    invited?: string[];
    cycle?: keyof typeof meeting_cycle;
    /** Whether people need a password to join. */
    password?: boolean;
  }[];
  /** Devices that cannot join as guests for a while. */
  barred?: { device: string; hours: number }[];
}

export interface Seeded {
  accounts: Record<string, { uid: string; account: string; password: string }>;
  companies: Record<string, string>;
  meetings: Record<string, { meetingid: string; password: string }>;
}

/** Fills the store. If anything is wrong with the seed, nothing is written. `tell` gets what it did to companies. */
export async function seed(store: Store, given: Seed, tell: Log = () => {}): Promise<Seeded> {
  checkSeed(given);
  const { accounts = [], companies = [], meetings = [], barred = [] } = given;
  // All slow work comes before the transaction, which blocks a running service.
  const books = companies.map((company) => readBook(store, given, company));
  const secrets = await Promise.all(accounts.map(randomPassword));
  return store.together(() => {
    const seeded = { accounts: {}, companies: {}, meetings: {} };
    const seeding: Seeding = { store, people: new Map(), seeded, tell };
    accounts.forEach((account, index) => {
      seedAccount(seeding, account, secrets[index] as Secret);
    });
    companies.forEach(({ key }, index) => {
      seedCompany(seeding, key, books[index] as CompanyBook);
    });
    for (const meeting of meetings) seedMeeting(seeding, meeting);
    for (const { device, hours } of barred) barDevice(store, device, Date.now() + hours * 3_600_000);
    return seeding.seeded;
  });
}

interface Seeding {
  store: Store;
  people: Map<string, Account>;
  seeded: Seeded;
  tell: Log;
}

type One<Name extends keyof Seed> = NonNullable<Seed[Name]>[number];

function seedAccount({ store, people, seeded }: Seeding, { key, ...facts }: One<"accounts">, secret: Secret): void {
  claim(store, "account", key);
  const account = "mobile" in facts ? facts.mobile : (facts.email ?? "");
  const name = readAccountKey(account);
  if (findAccountBy(store, name)) throw new Error(`There is an account for "${account}" already`);
  const { nick, permissionFlag = 0 } = facts;
  if (nick !== undefined && !isNickname(nick))
    throw new Error(`"${nick}" is no nickname: it has 1 to ${longestNickname} characters`);
  const added = openAccount(store, { ...name, password: secret.hash, permissionFlag, ...(nick ? { nick } : {}) });
  people.set(key, added);
  seeded.accounts[key] = { uid: added.uid, account, password: secret.password };
}

function readBook(store: Store, { accounts = [] }: Seed, company: One<"companies">): CompanyBook {
  const { key, name, image = "", departments = [], members = [] } = company;
  const tooLong = members.find(({ name }) => name.length > longestName);
  if (tooLong) throw new Error(`"${tooLong.name}" is too long for a name: at most ${longestName} characters`);
  const people = new Map(accounts.map((account) => [account.key, account]));
  const ids = new Map<string, string>();
  const department = (key: string) => found(ids.get(key), "department", key);
  const numbered = departments.map(({ key, name, parent }) => {
    if (ids.has(key)) throw new Error(`There are two departments "${key}"`);
    const father = parent ? department(parent) : "0";
    ids.set(key, String(ids.size + 1));
    return { departmentId: department(key), name, father };
  });
  const listed = members.map(({ name, account, formerly = "", departments = [], ...own }) => ({
    name,
    ...readContacts(account ? found(people.get(account), "account", account) : own),
    formerly: readContacts({ mobile: formerly }).mobile,
    departments: departments.length > 0 ? [...new Set(departments.map(department))] : ["0"],
  }));
  const odd = listed.find(({ mobile }, index) => members[index]?.formerly && !mobile);
  if (odd) throw new Error(`"${odd.name}" has "formerly", but no "mobile"`);
  refuseDoubles(listed);
  const comId = seededCompany(store, key);
  const before = withFormerNumbers(membersOf(store, comId), listed);
  refuseDoubles(before);
  const known = giveMemberIds(store, comId, before);
  return {
    name,
    image,
    departments: numbered,
    members: known.map((member, index) => ({ ...member, mobile: listed[index]?.mobile ?? "" })),
  };
}

/** Invitations follow numbers and addresses: with a copied one, somebody would get those of a colleague. */
function refuseDoubles(members: { name: string; mobile: string; email: string }[]): void {
  const owners = new Map<string, string>();
  for (const { name, mobile, email } of members) {
    for (const contact of [mobile, email].filter(Boolean)) {
      const owner = owners.get(contact);
      if (owner !== undefined) throw new Error(`"${owner}" and "${name}" both have "${contact}"`);
      owners.set(contact, name);
    }
  }
}

/** In the same format as in accounts, however the file writes them. */
function readContacts({ mobile, email }: { mobile?: string; email?: string }): Record<"mobile" | "email", string> {
  const contacts = { mobile: "", email: "" };
  for (const written of [mobile, email]) {
    if (!written) continue;
    const key = readAccountKey(written);
    if ("mobile" in key && !isValidPhoneNumber(`+${key.uac}${key.mobile}`))
      throw new Error(`"${written}" is not a valid phone number. Numbers from outside China begin with "+"`);
    contacts["email" in key ? "email" : "mobile"] = keyText(key);
  }
  return contacts;
}

function readAccountKey(written: string): AccountKey {
  const key = accountKey(written);
  if (!key) throw new Error(`"${written}" is neither a phone number nor an e-mail address`);
  return key;
}

function seedCompany({ store, seeded: { companies }, tell }: Seeding, key: string, book: CompanyBook): void {
  if (Object.hasOwn(companies, key)) throw new Error(`There are two companies "${key}"`);
  let comId = seededCompany(store, key);
  if (!comId) {
    comId = addCompany(store);
    claim(store, "company", key, comId);
  }
  const last = membersOf(store, comId);
  keepAccounts(store, comId, renumbered(last, book.members), tell);
  writeBook(store, comId, book);
  companies[key] = comId;
  const before = new Set(last.map(({ memberId }) => memberId));
  const added = book.members.filter(({ memberId }) => !before.has(memberId)).length;
  const removed = last.length - (book.members.length - added);
  tell(`People in "${book.name}": ${book.members.length} (${added} new, ${removed} removed)`);
}

/** The id of a company that was seeded before, or "". A company keeps its id. */
function seededCompany(store: Store, key: string): string {
  return store.row<{ id: string }>("SELECT id FROM seeds WHERE kind = 'company' AND key = ?", key)?.id ?? "";
}

function seedMeeting({ store, people, seeded }: Seeding, meeting: One<"meetings">): void {
  const { key, organiser, title, begin, minutes, invited = [], cycle = "once" } = meeting;
  claim(store, "meeting", key);
  const person = (key: string) => found(people.get(key), "account", key).uid;
  const length = textLimits.meetingPassword;
  const password = meeting.password ? String(randomInt(10 ** length)).padStart(length, "0") : "";
  const plan = {
    organiser: person(organiser),
    title,
    begin: timeText(clockAt(Date.now()).add(readDelay(begin))),
    duration: minutes * 60,
    timeZone: "(UTC+08:00)China Standard Time",
    cycle: found(meeting_cycle[cycle], "repeat rule", cycle),
    live: 0,
    instant: 0,
  };
  const template = { ...openTemplate, maxmember: 100, joinpasswd: password, roomname: title };
  const { number } = addMeeting(store, plan, template);
  for (const key of invited) inviteAccount(store, number, person(key));
  seeded.meetings[key] = { meetingid: number, password };
}

function found<Value>(value: Value | undefined, kind: string, key: string): Value {
  if (value === undefined) throw new Error(`There is no ${kind} "${key}"`);
  return value;
}

/** Stores the key, so that the same seed is not used twice. */
function claim(store: Store, kind: string, key: string, id = ""): void {
  if (store.row("SELECT key FROM seeds WHERE kind = ? AND key = ?", kind, key)) {
    throw new Error(`The ${kind} "${key}" was seeded before`);
  }
  store.run("INSERT INTO seeds (kind, key, id) VALUES (?, ?, ?)", kind, key, id);
}

function readDelay(text: string): Temporal.DurationLike {
  const [, count, unit] = /^\+(\d{1,6})([mhd])$/.exec(text) ?? [];
  if (!unit) throw new Error(`"${text}" is no time from now: write "+90m", "+2h" or "+1d"`);
  return { [{ m: "minutes", h: "hours", d: "days" }[unit] as string]: Number(count) };
}

interface Secret {
  password: string;
  hash: string;
}

/** Letters and digits, always with both. */
async function randomPassword(): Promise<Secret> {
  const password = `${randomBytes(6).toString("hex")}a1`;
  return { password, hash: await hashPassword(password) };
}
