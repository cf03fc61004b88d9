import { expect, test } from "vitest";
import { MeetingService, UserGroup } from "../protocol/catalogue";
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
  [company({ name: "Ann", email: "ann@example.org", formerly: "13800000001" }), '"formerly", but no "mobile"'],
])("the seed %j is refused with an error that names the fault", async (wrong, fault) => {
  const { store } = await startTestService();
  await expect(seed(store, wrong as never)).rejects.toThrow(fault);
});

/** A company whose file changes. A line is "name number", or "name number former number", with the last digits only. */
async function startCompany(...first: string[]) {
  const service = await startTestService();
  const notes: string[] = [];
  const number = (digits = "") => digits && `1380000000${digits}`;
  const change = (...lines: string[]) => {
    const members = lines.map((line) => {
      const [name = "", mobile, formerly] = line.split(" ");
      return { name, mobile: number(mobile), formerly: number(formerly) };
    });
    return seed(service.store, company(...members) as Seed, (note) => notes.push(note));
  };
  await change(...first);
  return {
    service,
    notes,
    change,
    signIn: (digits: string, device?: string) => service.signIn(number(digits), device),
  };
}

test("people who get a colleague's number, or exchange numbers, keep their accounts and invitations", async () => {
  const { service, notes, change, signIn } = await startCompany("Ann 1", "Ben 2", "Cat 3", "Dan 4");
  const [ann, ben, cat, dan] = [await signIn("1"), await signIn("2"), await signIn("3"), await signIn("4")];
  const meetingid = service.meeting(cat);
  const { uinfo } = await cat.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  const { memberInfos } = await cat.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: uinfo?.comId ?? "" });
  const invited = memberInfos?.memberInfo.filter(({ name }) => name === "Ben");
  await cat.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos: { memberInfo: invited ?? [] } });

  const lines = ["Ann 2 1", "Ben 5 2", "Cat 4 3", "Dan 3 4", "Eve 1"];
  // The lines stay in the file.
  for (const _year of [1, 2]) {
    await change(...lines);
    const uids = [];
    for (const digits of ["2", "5", "4", "3"]) uids.push((await signIn(digits, `new ${digits}`)).uid);
    expect(uids).toEqual([ann.uid, ben.uid, cat.uid, dan.uid]);
    const reader = await signIn("4");
    const { memberInfos: invitees } = await reader.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid });
    expect(invitees).toMatchObject([{ name: "Ben", uid: ben.uid }]);
  }
  const eve = await signIn("1");
  expect([ann.uid, ben.uid, cat.uid, dan.uid]).not.toContain(eve.uid);
  expect(notes).toEqual([
    'People in "Example Ltd": 4 (4 new, 0 removed)',
    'People in "Example Ltd": 5 (1 new, 0 removed)',
    'People in "Example Ltd": 5 (0 new, 0 removed)',
  ]);
  await expect(change("Ann 6 3", "Dan 3")).rejects.toThrow('it is the number of "Dan"');
});

test("who has signed in with the new number gets the former account back, but loses no meetings", async () => {
  const { service, change, signIn } = await startCompany("Ann 1", "Ben 2");
  const [ann, newer] = [await signIn("1"), await signIn("3")];
  const meetingid = service.meeting(newer);
  await expect(change("Ann 3 1", "Ben 2")).rejects.toThrow("there are meetings");
  await newer.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid });
  await change("Ann 3 1", "Ben 2");
  // The other one could be the next owner of the former number.
  for (const { signin } of [newer, ann]) {
    const page = await service.connect();
    expect(await page.call("portix_acctra", "autoLoginWithParameters", { signin })).toMatchObject({ code: 100 });
  }
  expect((await signIn("3", "other")).uid).toBe(ann.uid);
});
