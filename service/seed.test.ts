import { expect, test } from "vitest";
import { type Seed, seed } from "./seed";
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
])("the seed %j is refused with an error that names the fault", async (wrong, fault) => {
  const { store } = await startTestService();
  await expect(seed(store, wrong as never)).rejects.toThrow(fault);
});
