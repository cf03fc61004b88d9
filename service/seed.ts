import { randomBytes, randomInt } from "node:crypto";
import type { Temporal } from "temporal-polyfill";
import { meeting_cycle } from "../protocol/generated/global_pb";
import { firstNickname, isNickname, isReadableName, longestName, longestNickname } from "../protocol/isNickname";
import { textLimits } from "../protocol/textLimits";
import { checkSeed } from "./checkSeed";
import type { Log } from "./ground/log";
import { openAccount } from "./people/openAccount";
import { checkedKey, keyText } from "./proofs/accountKey";
import { hashPassword } from "./proofs/passwords";
import { type Account, findAccountBy, formsOf, quoted } from "./store/accounts";
import { clockAt, timeText } from "./store/clock";
import { type CompanyMember, membersOf } from "./store/companies";
import { addCompany, type CompanyBook, giveMemberIds, type Listed, writeBook } from "./store/companyBook";
import { barDevice } from "./store/guests";
import { inviteAccount } from "./store/invitations";
import { addMeeting, hasPlans } from "./store/meetings";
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
     * found by number or address, also if they sign up later.
     */
    members?: { name: string; account?: string; mobile?: string; email?: string; departments?: string[] }[];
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
  const name = checkedKey(account);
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
  const listed = members.map(({ name, account, departments = [], ...own }) => ({
    name,
    ...readContacts(account ? found(people.get(account), "account", account) : own),
    departments: departments.length > 0 ? [...new Set(departments.map(department))] : ["0"],
  }));
  refuseDoubles(listed);
  return { name, image, departments: numbered, members: giveMemberIds(store, seededCompany(store, key), listed) };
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
    const key = checkedKey(written);
    contacts["email" in key ? "email" : "mobile"] = keyText(key);
  }
  return contacts;
}

function seedCompany(seeding: Seeding, key: string, book: CompanyBook): void {
  const { store, seeded, tell } = seeding;
  if (Object.hasOwn(seeded.companies, key)) throw new Error(`There are two companies "${key}"`);
  let comId = seededCompany(store, key);
  if (!comId) {
    comId = addCompany(store);
    claim(store, "company", key, comId);
  }
  const last = membersOf(store, comId);
  const lines = new Map(book.members.map((line) => [line.memberId, line]));
  const removed = last.filter(({ memberId }) => !lines.has(memberId));
  if (removed.length > 5 && removed.length > last.length / 2)
    throw new Error(
      `${removed.length} of ${last.length} people in "${book.name}" are missing in the file, and would lose their invitations. If they have really left, remove a few at a time`,
    );
  for (const former of last) {
    const line = lines.get(former.memberId);
    if (line && line.mobile !== former.mobile) followNumber(seeding, former, line, book.members, last);
    if (line && line.name !== former.name) followName(seeding, former, line);
  }
  writeBook(store, comId, book);
  tellNewOwners(seeding, comId, last);
  seeded.companies[key] = comId;
  const added = lines.size - last.length + removed.length;
  tell(`People in "${book.name}": ${lines.size} (${added} new, ${removed.length} removed)`);
  for (const { uid, name, mobile, email } of removed) {
    const plans = `, but still organises meetings. To cancel them, sign in with "${mobile || email}"`;
    tell(`"${name}" is no longer in the company${hasPlans(store, uid) ? plans : ""}`);
  }
}

/** Accounts stay with their numbers: only the operator knows whether somebody has a new one, or the last file was wrong. */
function followNumber(
  { store, tell }: Seeding,
  { name, mobile }: CompanyMember,
  line: Listed,
  now: Listed[],
  last: CompanyMember[],
): void {
  const forms = formsOf(store, mobile);
  // The number may only be written in its other form now.
  if (!line.mobile || forms.length === 0 || forms.includes(line.mobile)) return;
  const command = renumbering(store, mobile, line.mobile);
  const heir = now.find((other) => forms.includes(other.mobile))?.name;
  const nextForms = [line.mobile, ...formsOf(store, line.mobile)];
  const owner = last.find((other) => nextForms.includes(other.mobile) && other.uid !== "0")?.name;
  if (heir || owner) {
    const [taker, loser] = heir ? [heir, name] : [name, owner];
    const both = heir ? `"${name}" and "${heir}"` : `"${name}"`;
    throw new Error(
      `"${taker}" would get the account of "${loser}". If the one with ${mobile} does not belong to "${name}", first run this command once with a file that has no number for ${both}. Otherwise, first run:${command}`,
    );
  }
  tell(
    `"${line.name}" has another number now. If this is another person, remove "${line.name}" from the file, run this command, then add "${line.name}" again. Otherwise, if the account with the former number belongs to "${line.name}", run:${command}`,
  );
}

/** Whoever has chosen another name for meetings keeps it. */
function followName({ store, tell }: Seeding, { uid, name, mobile }: CompanyMember, line: Listed): void {
  const contact = line.mobile === mobile && mobile ? mobile : line.email;
  tell(`"${name}" is called "${line.name}" now. ${ifTwoPeople(store, line.name, contact, uid === "0" ? "" : mobile)}`);
  if (isReadableName(line.name)) store.update("accounts", { uid, nick: name }, { nick: line.name });
}

/** Names the people who have got an account through the file that somebody else may have used before. */
function tellNewOwners({ store, tell }: Seeding, comId: string, last: CompanyMember[]): void {
  const owners = new Set(last.filter(({ uid }) => uid !== "0").map(({ memberId }) => memberId));
  const others = store.rows<CompanyMember & { nick: string }>(
    "SELECT m.*, nick FROM companyMembers m JOIN accounts USING (uid) WHERE m.comId = ? AND nick <> name",
    comId,
  );
  for (const { memberId, uid, name, mobile, email, nick } of others) {
    if (owners.has(memberId) || nick === firstNickname(uid)) continue;
    tell(`"${name}" has the account of ${quoted(nick)}. ${ifTwoPeople(store, name, mobile || email, mobile)}`);
  }
}

/**
 * A newcomer with the number of a former colleague would get his account and his invitations. Names would not tell the
 * two apart: the company may have another "Ann" besides the one who is called "Ann (Sales)" now.
 */
function ifTwoPeople(store: Store, name: string, contact: string, mobile: string): string {
  const command = mobile && renumbering(store, mobile, '"another number"');
  return `If ${contact} had another owner before, remove "${name}" from the file, run this command${command && " and the next one"}, then add "${name}" again${command && `:${command}`}`;
}

/** The command on a line of its own, ready to be copied. The folder can have any name. */
function renumbering({ folder }: Store, from: string, to: string): string {
  return `\n  npm run renumber -- ${from} ${to} --data "${folder.replaceAll(/["$`\\]/g, "\\$&")}"`;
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
