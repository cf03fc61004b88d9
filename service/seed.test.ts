import { describe, expect, test } from "vitest";
import { openAccount } from "./people/openAccount";
import { renumber } from "./renumber";
import { type Seed, seed } from "./seed";
import { addAccount, findAccount } from "./store/accounts";
import { personalName } from "./store/companies";
import { inviteAccount, isInvited } from "./store/invitations";
import type { TestClient } from "./testing/TestClient";
import { startTestService } from "./testing/testService";

const example: Seed = {
  accounts: [
    { key: "first", mobile: "13800000002" },
    { key: "second", email: "second@example.org" },
  ],
  meetings: [
    {
      key: "m1",
      organiser: "first",
      title: "Tomorrow",
      begin: "+1d",
      minutes: 30,
      invited: ["second"],
      password: true,
    },
  ],
  barred: [{ device: "bad", hours: 2 }],
};

test("seeded accounts can sign in with their generated passwords", async () => {
  const service = await startTestService();
  const { accounts, meetings } = await seed(service.store, example);
  expect(meetings.m1).toEqual({
    meetingid: expect.stringMatching(/^[1-9]\d{8}$/),
    password: expect.stringMatching(/^\d{6}$/),
  });
  for (const { uid, account, password } of Object.values(accounts)) {
    const client = await service.connect();
    const answer = await client.call("portix_acctra", "accountLogin", { account, password });
    expect(answer).toMatchObject({ success: true, data: { uid: Number(uid) } });
  }
});

test("a seed with an error changes nothing", async () => {
  const { store } = await startTestService();
  const rows = () =>
    store.row("SELECT (SELECT count(*) FROM accounts) accounts, (SELECT count(*) FROM meetings) meetings");
  const meeting = { key: "m", organiser: "nobody", title: "Lost", begin: "+1d", minutes: 30 };
  await expect(seed(store, { ...example, meetings: [meeting] })).rejects.toThrow('There is no account "nobody"');
  expect(rows()).toEqual({ accounts: 0, meetings: 0 });
  await seed(store, example);
  await expect(seed(store, example)).rejects.toThrow('The account "first" was seeded before');
  expect(rows()).toEqual({ accounts: 2, meetings: 1 });
});

const company = (...members: object[]) => ({ companies: [{ key: "own", name: "Example Ltd", members }] });

test.each([
  [{ acounts: [] }, 'The seed has "acounts", but may only have accounts, companies, meetings, barred'],
  [{ accounts: [{ key: "a", mobil: "1" }] }, 'accounts[0] has "mobil"'],
  [{ accounts: [{ mobile: "13800000001" }] }, "accounts[0].key is missing"],
  [{ accounts: [{ key: "a" }] }, "neither a phone number nor an e-mail address"],
  [{ meetings: { key: "m" } }, "meetings must be a list"],
  [company({ name: "Ann", mobile: "1380000001" }), '"1380000001" is not a valid phone number'],
  [
    company({ name: "Ann", mobile: "13800000001" }, { name: "Ben", mobile: "+86 138 0000 0001" }),
    '"Ann" and "Ben" both have "008613800000001"',
  ],
  [company({ name: "Ann", mobile: "0151 23456710" }), '"0151 23456710" begins with 0'],
  [company({ name: "Ann", mobile: "13800000001", formerly: "13800000002" }), "npm run renumber"],
])("the seed %j is refused with an error that names the fault", async (wrong, fault) => {
  const { store } = await startTestService();
  await expect(seed(store, wrong as never)).rejects.toThrow(fault);
});

const number = (digits = "") => `1380000000${digits}`;

/** A company whose file changes. A line is a name with the last digit of a number, or "-" for none. */
async function startCompany(...first: string[]) {
  const service = await startTestService({ times: { ping: 0.1 } });
  const notes: string[] = [];
  const change = (...lines: string[]) => {
    const members = lines.map((line) => ({
      name: line.slice(0, -2),
      ...(!line.endsWith("-") && { mobile: number(line.at(-1)) }),
    }));
    return seed(service.store, company(...members) as Seed, (note) => notes.push(note));
  };
  await change(...first);
  return { ...service, notes, change, signIn: (digit = "", device = digit) => service.signIn(number(digit), device) };
}

describe.each(["before", "after"])("a number that changes in the file %s the command", (order) => {
  test.each([
    ["a new one", "5", ["Ann 5", "Ben 2"], ["5", "2", "4"]],
    ["a new one, and a new colleague gets the former one", "5", ["Ann 5", "Ben 2", "Eve 1"], ["5", "2", "4"]],
    ["a colleague's", "2", ["Ann 2", "Ben 1"], ["2", "1", "4"]],
    ["that of a newer account", "4", ["Ann 4", "Ben 2"], ["4", "2", "1"]],
  ])("to %s leaves everybody his account and invitations", async (_, digit, lines, digits) => {
    const { store, notes, change, signIn } = await startCompany("Ann 1", "Ben 2");
    const people = [await signIn("1"), await signIn("2"), await signIn("4")];
    const [ann] = people as [TestClient];
    inviteAccount(store, "100", ann.uid);
    const numbers = [number("1"), number(digit)] as const;
    if (order === "before") {
      await change(...lines).catch(({ message }) => notes.push(message));
      expect(notes.join()).toContain(`npm run renumber -- 0086${numbers[0]} 0086${numbers[1]} --data`);
    }
    expect(renumber(store, ...numbers)).toContain(`"Ann" has the number "0086${numbers[1]}" now`);
    expect(await ann.event("kickOff")).toMatchObject({ code: 1 });
    expect(isInvited(store, "100", ann.uid)).toBe(true);
    await change(...lines);
    const now = [];
    for (const digit of digits) now.push((await signIn(digit, "new")).uid);
    expect(now).toEqual(people.map(({ uid }) => uid));
    expect(isInvited(store, "100", ann.uid)).toBe(true);
  });
});

test.each([
  ["3", "5", "There is no account"],
  ["1", "4", '"Zoe" in another company'],
  ["1", "x", "neither a phone number"],
  ["1", "1", "the same number"],
])("the number %s cannot become %s", async (from, to, fault) => {
  const { store, signIn } = await startCompany("Ann 1");
  await seed(store, { companies: [{ key: "b", name: "B", members: [{ name: "Zoe", mobile: number("4") }] }] });
  for (const digit of ["1", "4"]) await signIn(digit);
  expect(() => renumber(store, number(from), number(to))).toThrow(fault);
});

const inArgentina = (nine: string, digit: number) => ({ uac: 54, mobile: `${nine}112345000${digit}` });

test.each([
  ["", "9"],
  ["9", ""],
])(
  "an Argentine keeps her place in the company: +54 %s in her account, +54 %s in the address book",
  async (own, listed) => {
    const { store } = await startTestService();
    const change = (lines: Record<string, number>) => {
      const members = Object.entries(lines).map(([name, digit]) => ({
        name,
        mobile: `+54${inArgentina(listed, digit).mobile}`,
      }));
      return seed(store, company(...members) as Seed);
    };
    const signUp = (digit: number) => openAccount(store, inArgentina(own, digit)).uid;
    const exchange = (...digits: [number, number]) => {
      const [from, to] = digits.map((digit) => `+54${inArgentina(own, digit).mobile}`) as [string, string];
      renumber(store, from, to);
    };
    const listedNames = (...uids: string[]) =>
      uids.map((uid) => personalName(store, findAccount(store, uid)?.comId ?? "", uid));
    await change({ Ann: 1, Ben: 2, Cat: 3 });
    const [ann, ben] = [signUp(1), signUp(2)];
    // Cat has no account.
    exchange(1, 3);
    exchange(3, 2);
    expect(listedNames(ann, ben, signUp(1), signUp(4))).toEqual(["Ann", "Ben", "Cat", ""]);
    await expect(change({ Ann: 5, Ben: 3, Cat: 1, Eve: 2 })).rejects.toThrow('"Eve" would get the account of "Ann"');
    await expect(change({ Ann: 3, Cat: 1 })).rejects.toThrow('"Ann" would get the account of "Ben"');
  },
);

describe("two colleagues whose Argentine numbers only differ in the 9", () => {
  const listed = (ann: string, eva: string) =>
    company({ name: "Ann", mobile: ann }, { name: "Eva", mobile: eva }) as Seed;

  test.each([
    ["both have accounts", ["", "9"]],
    ["one has no account yet", [""]],
  ])("only one number changes: %s", async (_, forms) => {
    const { store } = await startTestService();
    for (const nine of forms) addAccount(store, inArgentina(nine, 1));
    await seed(store, listed("+541123450001", "+5491123450001"));
    renumber(store, "+541123450001", "+541123450002");
    const numbers = store.rows<{ mobile: string }>("SELECT mobile FROM companyMembers").map(({ mobile }) => mobile);
    expect(numbers).toEqual(["00541123450002", "005491123450001"]);
  });

  test("they do not get each other's account if the file exchanges the numbers", async () => {
    const { store } = await startTestService();
    for (const nine of ["", "9"]) addAccount(store, inArgentina(nine, 1));
    await seed(store, listed("+541123450001", "+5491123450001"));
    const exchange = seed(store, listed("+5491123450001", "+541123450001"));
    await expect(exchange).rejects.toThrow('"Eva" would get the account of "Ann"');
  });
});

test("a number that does not exist can be corrected", async () => {
  const { store } = await startTestService();
  const { uid } = addAccount(store, { uac: 86, mobile: "3052345678", nick: "Ann" });
  expect(() => renumber(store, "3052345678", "3052345679")).toThrow("not a valid phone number");
  renumber(store, "(305) 234-5678", "+1 305 234 5678");
  expect(findAccount(store, uid)).toMatchObject({ uac: 1, mobile: "3052345678" });
});

test("a newcomer with the number of a former colleague gets neither his account nor his invitations", async () => {
  const { store, notes, change, signIn } = await startCompany("Ann 1", "Ben 2");
  const ben = await signIn("2");
  inviteAccount(store, "100", ben.uid);
  await change("Ann 1", "Eve 2");
  expect(notes.join()).toContain(`remove "Eve" from the file, run this command and the next one, then add "Eve" again`);
  // What the note says.
  await change("Ann 1");
  renumber(store, number("2"), number("9"));
  await change("Ann 1", "Eve 2");
  const eve = await signIn("2", "new");
  expect(eve.uid).not.toBe(ben.uid);
  expect(isInvited(store, "100", eve.uid)).toBe(false);
  expect(findAccount(store, ben.uid)?.comId).toBe("0");
});

test.each([
  ["Ann", "Ann (Sales)"],
  ["王伟", "王伟（销售）"],
  ["王伟", "王伟B"],
])("%s keeps his invitations while he is called %s because of a namesake", async (name, longer) => {
  const { store, change, signIn } = await startCompany(`${name} 1`);
  const first = await signIn("1");
  inviteAccount(store, "100", first.uid);
  await change(`${longer} 1`, `${name} 2`);
  const namesake = await signIn("2");
  expect([first, namesake].map(({ uid }) => isInvited(store, "100", uid))).toEqual([true, false]);
  await change(`${name} 1`);
  expect([first, namesake].map(({ uid }) => isInvited(store, "100", uid))).toEqual([true, false]);
});

test.each(["Ben", "Anna", "Ann (Sales)"])(
  "numbers that the last file had mixed up are corrected, and invitations go to the right people: Ann, %s",
  async (name) => {
    const { store, change, signIn } = await startCompany("Ann 2", `${name} 1`);
    const [ann, ben] = [await signIn("1"), await signIn("2")];
    // Somebody has chosen "Ann" in the address book.
    inviteAccount(store, "100", ben.uid);
    await expect(change("Ann 1", `${name} 2`)).rejects.toThrow(`has no number for "Ann" and "${name}"`);
    await change("Ann -", `${name} -`);
    await change("Ann 1", `${name} 2`);
    expect([ann, ben].map(({ uid }) => isInvited(store, "100", uid))).toEqual([true, false]);
  },
);

test("the operator learns who has left or has another name, and cannot remove most people at once", async () => {
  const service = await startCompany("Ann 1", "Ben 2", "Cat 3", "Dan 4", "Eve 5", "Fay 6", "Gil 7");
  const [ann, ben] = [await service.signIn("1"), await service.signIn("2")];
  service.meeting(ben);
  await expect(service.change("Ann 1")).rejects.toThrow("6 of 7 people");
  await service.change("Anna 1", "Cat 3", "Dan 4", "Eve 5", "Fay 6");
  expect(service.notes.slice(1)).toEqual([
    expect.stringContaining('"Ann" is called "Anna" now'),
    'People in "Example Ltd": 5 (0 new, 2 removed)',
    '"Ben" is no longer in the company, but still organises meetings. To cancel them, sign in with "008613800000002"',
    '"Gil" is no longer in the company',
  ]);
  expect(findAccount(service.store, ann.uid)?.nick).toBe("Anna");
});
