import { expect, test, vi } from "vitest";
import { MeetingService as Meeting } from "../../../protocol/catalogue";
import { RoomTemplateInfoFlag } from "../../../protocol/generated/global_pb";
import { staysOf } from "../../store/attendance";
import { findMeeting, MeetingStatus } from "../../store/meetings";
import { meetingOfThree } from "../../testing/meetingOfThree";
import type { TestClient } from "../../testing/TestClient";
import { EventLog } from "../EventLog";

const { TFAllowPrejoin, TFAllowRejoin } = RoomTemplateInfoFlag;
const names = ({ events }: TestClient) => events.map(({ name }) => name);
const say = (client: TestClient, room: string, content: string) =>
  client.call("portix_chatto", "sendMessage", {
    receiver: { id: Number(room), type: "ChatRoom" },
    chatContent: { dataType: 5, content },
  });

async function letShare(host: TestClient, member: TestClient, meetingid: string): Promise<void> {
  await host.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberShared, { meetingid, member: member.uid, MemberFAuthority: 20 });
  const share = { meetingid, operType: 0, MemberFStatus: 4 };
  expect(await member.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, share)).toMatchObject({ rescode: 0 });
  expect(await host.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, share)).toMatchObject({ rescode: 3630002 });
}

test("when a member is lost, his share ends before he leaves the others' lists", async () => {
  const { room, a, b, c } = await meetingOfThree({ times: { seatAfterLoss: 0.2 } });
  await letShare(a, b, room);
  for (const client of [a, c]) client.received.length = 0;
  await b.cut();
  for (const client of [a, c]) {
    await client.event("didChatRoomMemberLeave");
    expect(names(client)).toEqual(["VmtgMtgmgrUpdateMeetingShareStatus", "didChatRoomMemberLeave"]);
  }
});

test("a member who was cut off keeps his seat, and gets the missed events after the answer, in order", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree();
  await say(a, meetingid, "before");
  await b.event("afterReceivingMessage");
  await b.cut();
  await a.ask(Meeting.vmtgMtgmgrMeetingLock, { meetingid, opertype: 0 });
  await say(a, meetingid, "meanwhile");
  const { client, answer } = await b.back(service.appOrigin);
  expect(answer).toMatchObject({ success: true, media: null });
  await say(a, meetingid, "after");
  await client.event("afterReceivingMessage", (data) => JSON.stringify(data).includes("after"));
  expect(client.received.slice(client.received.findIndex((one) => "answer" in one && one.answer === "resume"))).toEqual(
    [{ answer: "resume" }, ...client.received.slice(-3)],
  );
  expect(names(client)).toEqual(["VmtgMtgmgrMeetingLock", "afterReceivingMessage", "afterReceivingMessage"]);
  expect(names(c)).not.toContain("didChatRoomMemberLeave");
});

test("a member who leaves while he is offline loses his seat as soon as he is online again", async () => {
  const { service, room, a, b } = await meetingOfThree();
  await b.cut();
  b.place = {};
  const { client } = await b.back(service.appOrigin);
  await client.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(room) });
  await a.event("didChatRoomMemberLeave");
});

test("a meeting that its host ends while he is offline ends as soon as he is online again", async () => {
  const { service, room: meetingid, a, b } = await meetingOfThree();
  await a.cut();
  a.place = {};
  const { client } = await a.back(service.appOrigin);
  expect(await client.ask(Meeting.vmtgMtgmgrMeetingEnd, { meetingid })).toMatchObject({ rescode: 0 });
  await b.event("VmtgMtgmgrMeetingEnd");
});

test("a member who lost his seat can rejoin a locked meeting, and is told that a share has ended", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree({ times: { seatAfterLoss: 0.1, emptyRoom: 0.1 } });
  await letShare(a, b, meetingid);
  await c.event("VmtgMtgmgrUpdateMeetingShareStatus");
  await c.cut();
  await a.event("didChatRoomMemberLeave");
  await b.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, { meetingid, operType: 1, MemberFStatus: 4 });
  await a.ask(Meeting.vmtgMtgmgrMeetingLock, { meetingid, opertype: 0 });
  const { client, answer } = await c.back(service.appOrigin);
  expect(answer).toMatchObject({ success: true });
  expect(await client.event("VmtgMtgmgrUpdateMeetingShareStatus")).toMatchObject({ operType: 1 });

  for (const one of [a, b, client]) await one.cut();
  await expect.poll(() => findMeeting(service.store, meetingid)?.status).toBe(MeetingStatus.waiting);
  expect((await client.back(service.appOrigin)).answer).toMatchObject({ code: 3630012 });
});

test("a guest who reloads the page can rejoin a full and locked meeting, but not the next guest at his device", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree({}, { maxmember: 3 });
  await a.ask(Meeting.vmtgMtgmgrMeetingLock, { meetingid, opertype: 0 });
  await c.close();
  expect(await (await service.guest(c.device)).join(meetingid)).toBe(10005);
  expect((await c.back(service.appOrigin)).answer).toMatchObject({ success: true });
  await b.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  expect(await b.join(meetingid)).toBe(10005);
});

test("a member keeps his seat and share, even if the log no longer has all events that he missed", async () => {
  const { service, room, a, b } = await meetingOfThree();
  await letShare(a, b, room);
  await b.cut();
  await say(a, room, "forgotten");
  vi.spyOn(EventLog.prototype, "reaches").mockReturnValueOnce(false);
  const { client, answer } = await b.back(service.appOrigin);
  expect(answer).toMatchObject({ success: true, media: null });
  await say(a, room, "after");
  await client.event("afterReceivingMessage");
  expect(names(client)).toEqual(["afterReceivingMessage"]);
});

test("a member keeps the right to draw after an absence or a restart, but not after a removal", async () => {
  const again = { roomTemplateAuthority: TFAllowPrejoin | TFAllowRejoin };
  const { service, room: meetingid, a, b, c } = await meetingOfThree({ times: { seatAfterLoss: 0.1 } }, again);
  const rights = async (client: TestClient) =>
    (await client.ask(Meeting.vmtgMtgmgrQueryMeetingMemberInfo, { meetingid })).memberStatus?.MemberFAuthority;
  const allowed = { meetingid, MemberFAuthority: 16 };
  for (const { uid: member } of [b, c])
    await a.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberShared, { ...allowed, member });
  await a.ask(Meeting.vmtgMtgmgrMeetingKickoff, { meetingid, member: c.uid });
  await c.join(meetingid);
  expect(await rights(c)).toBe(3);

  await b.cut();
  await a.event("didChatRoomMemberLeave");
  const { client } = await b.back(service.appOrigin);
  expect(await rights(client)).toBe(19);
  await client.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  expect(await rights(client)).toBe(19);
  await client.join(meetingid);
  await service.restart();
  expect(await rights((await client.back(service.appOrigin)).client)).toBe(19);
});

test("a second tab takes the seat, and the first one is told, even if it was cut off", async () => {
  const { service, room, a, b, c } = await meetingOfThree();
  const openTab = async () => {
    const tab = await service.connect(b.device);
    await tab.call("portix_acctra", "autoLoginWithParameters", { signin: b.signin });
    await tab.as(b.uid, b.signin);
    expect(await tab.join(room)).toBe(0);
    return tab;
  };
  const second = await openTab();
  expect(await b.event("didChatRoomMemberOffline")).toMatchObject({ chatRoomId: Number(room), code: 3630002 });
  await b.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(room) });
  await second.cut();
  const third = await openTab();
  expect(await third.call("link", "resume", third.place)).toMatchObject({ success: false });
  expect((await second.back(service.appOrigin)).answer).toMatchObject({ success: false });
  await say(a, room, "still here");
  await third.event("afterReceivingMessage");
  expect(names(c)).toEqual(["afterReceivingMessage"]);
});

test("a member who is removed while he is cut off is told when he is back", async () => {
  const { service, room: meetingid, a, b } = await meetingOfThree();
  await b.cut();
  await a.ask(Meeting.vmtgMtgmgrMeetingKickoff, { meetingid, member: b.uid });
  const { answer } = await b.back(service.appOrigin);
  expect(answer).toMatchObject({ code: 3630017, respMsg: expect.stringContaining("moved") });
});

test("a member who lost his seat before a restart is not told that the host has removed him", async () => {
  const { service, a, b } = await meetingOfThree({ times: { seatAfterLoss: 0.1 } });
  await b.cut();
  await a.event("didChatRoomMemberLeave");
  await service.restart();
  const { answer } = await b.back(service.appOrigin);
  expect(answer).toMatchObject({ success: false, code: 3630003 });
});

test("a reload keeps role and rights, but not the share", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree({ times: { seatAfterClose: 5 } });
  await letShare(a, b, meetingid);
  await b.close();
  expect(await c.event("VmtgMtgmgrUpdateMeetingShareStatus", ({ operType }) => operType === 1)).toBeTruthy();
  const reloaded = await service.connect(b.device);
  await reloaded.call("portix_acctra", "autoLoginWithParameters", { signin: b.signin });
  await reloaded.as(b.uid, b.signin);
  await reloaded.join(meetingid);
  const { memberStatus } = await reloaded.ask(Meeting.vmtgMtgmgrQueryMeetingMemberInfo, { meetingid });
  expect(memberStatus).toMatchObject({ MemberFAuthority: 23, MemberFStatus: 3 });
  expect(names(c)).not.toContain("didChatRoomMemberLeave");
});

test("after a restart, all members can return to their locked meeting, where the share has ended", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree({ times: { returnAfterRestart: 3 } });
  await letShare(a, b, meetingid);
  await a.ask(Meeting.vmtgMtgmgrMeetingLock, { meetingid, opertype: 0 });
  await service.restart();
  for (const client of [a, b]) {
    const { client: back, answer } = await client.back(service.appOrigin);
    expect(answer).toMatchObject({ success: true });
    expect(await back.event("VmtgMtgmgrUpdateMeetingShareStatus")).toMatchObject({ uid: b.uid, operType: 1 });
  }
  const stranger = await service.guest("another device");
  expect(await stranger.join(meetingid)).toBe(10005);
  const over = [expect.objectContaining({ left: expect.any(Number) })];
  await expect.poll(() => staysOf(service.store, meetingid, c.uid)).toEqual(over);
  expect(staysOf(service.store, meetingid, b.uid)).toEqual([expect.objectContaining({ left: null })]);
});
