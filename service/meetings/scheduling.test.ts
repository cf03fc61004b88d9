import type { MessageInitShape } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { MeetingRoomName, MeetingService, UserGroup } from "../../protocol/catalogue";
import { RequestType, type RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { readPassword } from "../../protocol/meetingLink";
import { tryLater } from "../../protocol/tryLater";
import { defaultInvitationTexts } from "../ground/settingsTexts";
import { type Seed, seed } from "../seed";
import { clockAt, timeText } from "../store/clock";
import { addMeeting, changeMeeting } from "../store/meetings";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

const inDays = (days: number) => timeText(clockAt(Date.now()).add({ days }));

interface Order {
  title: string;
  beginTime: string;
  duration: number;
  timeZoneId: string;
  cycle: number;
  templateInfo: MessageInitShape<typeof RoomTemplateInfoSchema>;
}

const order = (changes: Partial<Order> = {}) => ({
  title: "Planning",
  beginTime: inDays(1),
  duration: 1800,
  timeZone: "(UTC+08:00)China Standard Time",
  ...changes,
});

/** A user's meetings of the next month, requested as the app does it. */
async function listOf(client: TestClient, changes: { rows?: number; pageIndex?: number; cycleType?: number } = {}) {
  const window = { beginTime: inDays(-1), endTime: inDays(30), rows: 100, pageIndex: 0, ...changes };
  return (await client.ask(MeetingService.vmtgMtgmgrQueryMeetingSchedule, window)).meetingInfo;
}

/** A company of 40 with two of them signed in. */
async function company() {
  const service = await startTestService();
  const phones = ["13800000001", "13800000002"];
  const accounts = phones.map((mobile, index) => ({ key: `p${index}`, mobile }));
  const members: NonNullable<Seed["companies"]>[0]["members"] = Array.from({ length: 40 }, (_, index) => ({
    name: `Member ${index}`,
    ...(accounts[index] ? { account: accounts[index].key } : {}),
  }));
  const seeded = await seed(service.store, { accounts, companies: [{ key: "c", name: "Example Ltd", members }] });
  const [a, b] = await Promise.all(phones.map((phone) => service.signIn(phone)));
  return { service, companyId: seeded.companies.c ?? "", a: a as TestClient, b: b as TestClient };
}

test("an edited meeting keeps its 30 invitees and its member limit", async () => {
  const { a, b, companyId } = await company();
  const book = await a.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId });
  const chosen = (book.memberInfos?.memberInfo ?? []).slice(1, 31);
  const templateInfo = { maxmember: 40, joinpasswd: "1234" };
  const { meetingid, meetingUrl } = await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order({ templateInfo }));
  const invite = { meetingid, memberInfos: { memberInfo: chosen } };
  for (const _ of ["once", "again"]) {
    expect(await a.ask(MeetingService.vmtgMtgmgrMeetingInvite, invite)).toMatchObject({ rescode: 0 });
  }

  const edited = { ...order({ title: "Review" }), meetingid, templateInfo: { maxmember: 100 }, memberList: ["1"] };
  expect(await a.ask(MeetingService.vmtgMtgmgrMeetingModify, edited)).toMatchObject({ rescode: 0, meetingid });

  expect(await listOf(b)).toMatchObject([{ meetingId: meetingid, title: "Review", joinPasswd: "", status: 0 }]);
  const { memberInfos } = await b.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid });
  expect(memberInfos.map(({ name }) => name)).toEqual(chosen.map(({ name }) => name));
  const page = { meetingid, rows: 20, pageIndex: 1 };
  const rest = await a.ask(MeetingService.vmtgMtgmgrQueryMeetingMemberList, page);
  expect([rest.rowsTotal, rest.pagesTotal, rest.memberStatus.length]).toEqual([30, 2, 10]);
  const room = { request: meetingid, requestType: 2 };
  const { templateInfo: kept } = await a.ask(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, room);
  expect(kept?.maxmember).toBe(40);
  expect(new URL(meetingUrl).searchParams.get("meetingid")).toBe(meetingid);
});

test("all pages of an invited user are told when his lists change, and no others", async () => {
  const { service, a, b, companyId } = await company();
  const second = await service.connect(b.device);
  await second.call("portix_acctra", "autoLoginWithParameters", { signin: b.signin });
  const { memberInfos } = await a.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId });
  const { meetingid } = await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order());
  const invite = { meetingid, memberInfos: { memberInfo: memberInfos?.memberInfo.slice(1) ?? [] } };
  const told = [];
  for (const change of [
    () => a.ask(MeetingService.vmtgMtgmgrMeetingInvite, invite),
    // He is invited already.
    () => a.ask(MeetingService.vmtgMtgmgrMeetingInvite, invite),
    () => a.ask(MeetingService.vmtgMtgmgrMeetingModify, { ...order({ title: "Review" }), meetingid }),
    () => a.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid }),
  ]) {
    expect(await change()).toMatchObject({ rescode: 0 });
    // Events arrive before the answer to a later call.
    await Promise.all([b, second].map((page) => page.call("link", "ping")));
    told.push([a, b, second].map(({ events }) => events.filter(({ name }) => name === "refreshMeetings").length));
  }
  expect(told).toEqual([
    [0, 1, 1],
    [0, 1, 1],
    [0, 2, 2],
    [0, 3, 3],
  ]);
});

test("a script that changes a meeting again and again does not keep the invitees' pages loading", async () => {
  const { a, b, companyId } = await company();
  const { memberInfos } = await a.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId });
  const { meetingid } = await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order());
  await a.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos });
  const changes = Array.from({ length: 50 }, () =>
    a.ask(MeetingService.vmtgMtgmgrMeetingModify, { ...order(), meetingid }),
  );
  await Promise.all(changes);
  await b.call("link", "ping");
  expect(b.events.length).toBeLessThan(15);
});

test("the link of a meeting contains its password, readable with the installation's key", async () => {
  const service = await startTestService({ linkKey: "abcdef" });
  const a = await service.signIn("13800000001");
  const { meetingUrl } = await a.ask(
    MeetingService.vmtgMtgmgrMeetingOrder,
    order({ templateInfo: { joinpasswd: "12?4" } }),
  );
  const { origin, pathname, searchParams } = new URL(meetingUrl);
  expect([origin, pathname]).toEqual([service.siteOrigin, "/meeting-share"]);
  expect(readPassword(searchParams.get("pwd") ?? "", "abcdef")).toBe("12?4");
});

test.each(["zh", "en"] as const)("invitation texts come in the caller's language: %s", async (language) => {
  const service = await startTestService();
  const client = await service.connect();
  const hdr = { lcid: language === "zh" ? "zh_CN" : "en_US" };
  const { PresetDoc } = await client.ask(MeetingService.vmtgMtgmgrGetPresetDoc, { hdr });
  expect(JSON.parse(PresetDoc)).toEqual(defaultInvitationTexts[language]);
});

test.each(["beginTime", "orderBeginTime"] as const)(
  "a monthly meeting of the 31st that is saved with its %s begins at that time",
  async (sent) => {
    const service = await startTestService();
    const a = await service.signIn("13800000001");
    const zone = { timeZoneId: "Europe/Berlin" };
    const first = { title: "Report", beginTime: "2020-01-31 09:00:00", duration: 600, cycle: 4, ...zone };
    const { meetingid } = await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order(first));
    const [shown] = await listOf(a);
    expect(shown).toMatchObject({ orderBeginTime: first.beginTime, ...zone });
    const begin = shown?.[sent] ?? "";
    const edited = { ...first, meetingid, title: "Big report", beginTime: begin };
    expect(await a.ask(MeetingService.vmtgMtgmgrMeetingModify, edited)).toMatchObject({ rescode: 0 });
    const stored = service.store.row("SELECT title, begin FROM meetings");
    expect(stored).toEqual({ title: "Big report", begin });
  },
);

test("a time zone that does not exist is not stored: lists would search for it again for each meeting", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order({ timeZoneId: "Europe/Nowhere" }));
  expect(await listOf(a)).toMatchObject([{ timeZoneId: "" }]);
});

test("lists are sorted by begin, come in pages and leave out cancelled meetings", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const plan = async (title: string, days: number, cycle = 0) =>
    (await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order({ title, beginTime: inDays(days), cycle }))).meetingid;
  await plan("third", 3);
  await plan("weekly", 2, 2);
  await plan("first", 1);
  await plan("next year", 365);
  changeMeeting(service.store, await plan("last week", 5), { begin: inDays(-7) });
  const cancelled = await plan("cancelled", 4);
  expect(await a.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid: cancelled })).toMatchObject({ rescode: 0 });
  const titles = async (...asked: Parameters<typeof listOf>) => (await listOf(...asked)).map(({ title }) => title);
  expect(await titles(a)).toEqual(["first", "weekly", "third"]);
  expect(await titles(a, { rows: 2, pageIndex: 1 })).toEqual(["third"]);
  expect(await titles(a, { rows: 2, pageIndex: 2 })).toEqual([]);
  expect(await titles(a, { cycleType: 1 })).toEqual(["weekly"]);
});

test("a form that is sent again changes its meeting, unless that was cancelled", async () => {
  const service = await startTestService();
  const [a, b] = [await service.signIn("13800000001"), await service.signIn("13800000002")];
  const send = async (client: TestClient, key: string, changes?: Partial<Order>) =>
    (await client.ask(MeetingService.vmtgMtgmgrMeetingOrder, order(changes), key)).meetingid;
  const meetingid = await send(a, "form");
  const later = { title: "Later", beginTime: inDays(2) };
  expect(await send(a, "form", later)).toBe(meetingid);
  expect(await listOf(a)).toMatchObject([{ meetingId: meetingid, ...later }]);
  const others = [await send(a, "other form"), await send(b, "form"), await send(a, ""), await send(a, "")];
  expect(new Set([meetingid, ...others]).size).toBe(5);

  await a.join(meetingid);
  expect(await send(a, "form", { title: "Now" })).toBe(meetingid);
  const { meetingStatus } = await a.ask(MeetingService.vmtgMtgmgrQueryMeeting, { meetingid });
  expect(meetingStatus).toMatchObject({ title: "Now", status: 1 });
  await a.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  await a.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid });
  const next = await send(a, "form");
  expect(next).not.toBe(meetingid);
  expect(await send(a, "form")).toBe(next);
});

test("a phone with a wrong clock sees today's meetings, and can plan one", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const { vmtgMtgmgrMeetingOrder: plan, vmtgMtgmgrQueryMeetingSchedule: ask } = MeetingService;
  const slow = (minutes: number) => order({ beginTime: timeText(clockAt(Date.now()).subtract({ minutes })) });
  const { meetingid } = await a.ask(plan, slow(59));
  expect(await a.ask(plan, slow(61))).toMatchObject({ rescode: 3600001 });
  for (const days of [-40, 5]) {
    const window = { beginTime: inDays(days), endTime: inDays(days + 30), rows: 100 };
    expect((await a.ask(ask, window)).meetingInfo).toMatchObject([{ meetingId: meetingid }]);
  }
});

test("a meeting that everybody has left is no longer in progress, and can be changed", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const meetingid = service.meeting(a);
  const status = async () => (await listOf(a)).map((meeting) => meeting.status);
  await a.join(meetingid);
  expect(await status()).toEqual([1]);
  await a.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  expect(await status()).toEqual([0]);
  const later = order({ title: "Later" });
  expect(await a.ask(MeetingService.vmtgMtgmgrMeetingModify, { ...later, meetingid })).toMatchObject({ rescode: 0 });
  await a.join(meetingid);
  await a.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  for (const _ of ["once", "after a lost answer"]) {
    expect(await a.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid })).toMatchObject({ rescode: 0 });
  }
});

test("after a member has left, the record shows his stay", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const b = await service.signIn("13800000002");
  const meetingid = service.meeting(a);
  await b.join(meetingid);
  const record = () => b.ask(MeetingService.vmtgMtgmgrQueryMeetingMemberAction, { meetingid });
  expect((await record()).memberAction).toEqual([]);
  await b.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  const time = expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/);
  expect((await record()).memberAction).toMatchObject([{ member: b.uid, joinTime: time, leaveTime: time }]);
});

test("a new password has at most six digits, and a longer stored one stays valid", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const meetingid = service.meeting(a, { joinpasswd: "12345678" });
  const save = async (joinpasswd: string) => {
    const edited = { ...order({ templateInfo: { joinpasswd } }), meetingid };
    return (await a.ask(MeetingService.vmtgMtgmgrMeetingModify, edited)).rescode;
  };
  expect([await save("1234567"), await save("12345678"), await save("123456")]).toEqual([3600001, 0, 0]);
});

test("a meeting can be renamed after its begin, but not shortened to an end that has passed", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const meetingid = service.meeting(a);
  const beginTime = timeText(clockAt(Date.now()).subtract({ minutes: 90 }));
  changeMeeting(service.store, meetingid, { begin: beginTime, duration: 7200 });
  const save = async (duration: number, changes: Partial<Order> = {}) => {
    const edited = { ...order({ title: "Review", beginTime, duration, ...changes }), meetingid };
    return (await a.ask(MeetingService.vmtgMtgmgrMeetingModify, edited)).rescode;
  };
  expect([await save(3600), await save(7200, { beginTime: inDays(-1) }), await save(7200)]).toEqual([
    3630007, 3600001, 0,
  ]);
  expect(await listOf(a)).toMatchObject([{ title: "Review", beginTime, duration: 7200 }]);
});

test("a user can have 500 meetings in his lists, and start as many at once", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const plan = async (changes: Partial<Order> = {}, key = "") =>
    await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order(changes), key);
  const start = async () => (await a.ask(MeetingService.vmtgMtgmgrMeetingJumpstart, {})).rescode;
  const { meetingid: old } = await plan({}, "old form");
  changeMeeting(service.store, old, { begin: inDays(-3) });
  const { meetingid } = await plan({ cycle: 1, beginTime: "2020-01-31 09:00:00" }, "form");
  const copy = (count: number, instant: number) => {
    const facts = { organiser: a.uid, title: "", begin: inDays(0), duration: 60, timeZone: "", cycle: 0, live: 0 };
    service.store.together(() => {
      for (let copied = 0; copied < count; copied += 1) addMeeting(service.store, { ...facts, instant }, {});
    });
  };
  copy(498, 0);
  expect(await plan()).toMatchObject({ rescode: 0 });
  const refused = { rescode: tryLater };
  expect([await plan(), await plan({}, "old form")]).toMatchObject([refused, refused]);
  expect([await plan({}, "form"), await start()]).toMatchObject([{ rescode: 0, meetingid }, 0]);
  copy(499, 1);
  expect(await start()).toBe(tryLater);
  await a.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid });
  expect(await plan()).toMatchObject({ rescode: 0 });
});

test("templates that are too large are refused wherever they are saved", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const meetingid = service.meeting(a);
  const save = async (length: number) => {
    const templateInfo = { hostpasswd: "1".repeat(length) };
    const own = { request: a.uid, requestType: RequestType.UID, templateInfo };
    const answers = [
      await a.ask(MeetingService.vmtgMtgmgrMeetingOrder, order({ templateInfo })),
      await a.ask(MeetingService.vmtgMtgmgrMeetingModify, { ...order({ templateInfo }), meetingid }),
      await a.ask(MeetingRoomName.vmtgRoommgrSetRoomTemplateInfo, own),
    ];
    return answers.map(({ rescode }) => rescode);
  };
  expect([await save(8000), await save(9000)]).toEqual([
    [0, 0, 0],
    [3600001, 3600001, 3600001],
  ]);
});

test("invalid plans are refused, and so are users who have no part in a meeting", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const stranger = await service.signIn("13800000002");
  const { vmtgMtgmgrMeetingOrder: plan, vmtgMtgmgrMeetingModify: change } = MeetingService;
  const senseless = [{ title: " " }, { duration: 0 }, { beginTime: "tomorrow" }, { beginTime: inDays(-1) }];
  for (const changes of senseless) expect(await a.ask(plan, order(changes))).toMatchObject({ rescode: 3600001 });

  const { meetingid } = await a.ask(plan, order());
  expect(await stranger.ask(change, { ...order(), meetingid })).toMatchObject({ rescode: 3630002 });
  expect(await stranger.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid })).toMatchObject({ rescode: 3630002 });
  expect(await stranger.ask(MeetingService.vmtgMtgmgrQueryMeeting, { meetingid })).toMatchObject({ rescode: 3630002 });
  expect(await stranger.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid })).toMatchObject({
    rescode: 3630002,
  });

  const begun = service.meeting(a);
  await a.join(begun);
  expect(await a.ask(change, { ...order(), meetingid: begun })).toMatchObject({ rescode: 3630005 });
  expect(await a.ask(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid: begun })).toMatchObject({ rescode: 3630005 });
});
