import { randomBytes, randomInt } from "node:crypto";
import type { Temporal } from "temporal-polyfill";
import { meeting_cycle } from "../protocol/generated/global_pb";
import { checkSeed } from "./checkSeed";
import { openAccount, ownerOf } from "./people/companyEntries";
import { accountKey } from "./proofs/accountKey";
import { hashPassword } from "./proofs/passwords";
import { type Account, findAccountBy, isNickname } from "./store/accounts";
import { clockAt, timeText } from "./store/clock";
import { addCompany, addCompanyMember, addDepartment, enterCompany } from "./store/companies";
import { barDevice } from "./store/guests";
import { inviteAccount } from "./store/invitations";
import { addMeeting } from "./store/meetings";
import type { Store } from "./store/Store";
import { openTemplate } from "./store/templates";

/** People, companies and meetings to begin with. Keys are names within the file; passwords are made here. */
export interface Seed {
  accounts?: ({ key: string; nick?: string; permissionFlag?: number } & ({ mobile: string } | { email: string }))[];
  companies?: {
    key: string;
    name: string;
    /** The address of its logo. */
    image?: string;
    departments?: { key: string; name: string; parent?: string }[];
    /** Without departments they stand directly under the company, without `account` they have not signed up yet. */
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
  /** Devices that get no guest for a while. */
  barred?: { device: string; hours: number }[];
}

export interface Seeded {
  accounts: Record<string, { uid: string; account: string; password: string }>;
  companies: Record<string, string>;
  meetings: Record<string, { meetingid: string; password: string }>;
}

/** Fills the store. If anything is wrong with the seed, nothing is written. */
export async function seed(store: Store, given: Seed): Promise<Seeded> {
  checkSeed(given);
  const { accounts = [], companies = [], meetings = [], barred = [] } = given;
  const secrets = await Promise.all(accounts.map(randomPassword));
  return store.together(() => {
    const sowing: Sowing = { store, people: new Map(), seeded: { accounts: {}, companies: {}, meetings: {} } };
    accounts.forEach((account, index) => {
      sowAccount(sowing, account, secrets[index] as Secret);
    });
    for (const company of companies) sowCompany(sowing, company);
    for (const meeting of meetings) sowMeeting(sowing, meeting);
    for (const { device, hours } of barred) barDevice(store, device, Date.now() + hours * 3_600_000);
    return sowing.seeded;
  });
}

interface Sowing {
  store: Store;
  people: Map<string, Account>;
  seeded: Seeded;
}

type One<Name extends keyof Seed> = NonNullable<Seed[Name]>[number];

function sowAccount({ store, people, seeded }: Sowing, { key, ...facts }: One<"accounts">, secret: Secret): void {
  claim(store, "account", key);
  const account = "mobile" in facts ? facts.mobile : (facts.email ?? "");
  const name = accountKey(account);
  if (!name) throw new Error(`"${account}" is neither a phone number nor an e-mail address`);
  if (findAccountBy(store, name)) throw new Error(`There is an account for "${account}" already`);
  const { nick, permissionFlag = 0 } = facts;
  if (nick !== undefined && !isNickname(nick)) throw new Error(`"${nick}" is no nickname: it has 1 to 15 characters`);
  const added = openAccount(store, { ...name, password: secret.hash, permissionFlag, ...(nick ? { nick } : {}) });
  people.set(key, added);
  seeded.accounts[key] = { uid: added.uid, account, password: secret.password };
}

function sowCompany(
  { store, people, seeded }: Sowing,
  { key, name, image, departments = [], members = [] }: One<"companies">,
): void {
  claim(store, "company", key);
  const comId = addCompany(store, name, image);
  seeded.companies[key] = comId;
  const ids = new Map<string, string>();
  const department = (key: string) => found(ids.get(key), "department", key);
  for (const { key, name, parent } of departments) {
    if (ids.has(key)) throw new Error(`There are two departments "${key}"`);
    ids.set(key, addDepartment(store, comId, name, parent ? department(parent) : "0"));
  }
  for (const { name, account, mobile = "", email = "", departments = [] } of members) {
    const known = account ? found(people.get(account), "account", account) : ownerOf(store, { mobile, email });
    const uid = known && enterCompany(store, known.uid, comId) ? known.uid : "0";
    const facts = known ?? { mobile, email, images: "" };
    const member = { comId, uid, name, mobile: facts.mobile, email: facts.email, image: facts.images };
    addCompanyMember(store, member, departments.map(department));
  }
}

function sowMeeting({ store, people, seeded }: Sowing, meeting: One<"meetings">): void {
  const { key, organiser, title, begin, minutes, invited = [], cycle = "once" } = meeting;
  claim(store, "meeting", key);
  const person = (key: string) => found(people.get(key), "account", key).uid;
  const password = meeting.password ? String(randomInt(1_000_000)).padStart(6, "0") : "";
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

/** Remembers the key, so that the same seed is not sown twice. */
function claim(store: Store, kind: string, key: string): void {
  if (store.row("SELECT key FROM seeds WHERE kind = ? AND key = ?", kind, key)) {
    throw new Error(`The ${kind} "${key}" has been sown already`);
  }
  store.run("INSERT INTO seeds (kind, key) VALUES (?, ?)", kind, key);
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
