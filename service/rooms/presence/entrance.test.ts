import { expect, test } from "vitest";
import { MeetingService } from "../../../protocol/catalogue";
import { meeting_cycle, RoomTemplateInfoFlag } from "../../../protocol/generated/global_pb";
import { tryLater } from "../../../protocol/tryLater";
import { seed } from "../../seed";
import { inviteAccount } from "../../store/invitations";
import { changeMeeting, keepOut } from "../../store/meetings";
import { meetingOfThree } from "../../testing/meetingOfThree";
import { stopClock } from "../../testing/stopClock";
import type { TestClient } from "../../testing/TestClient";
import { startTestService } from "../../testing/testService";

const { TFAllowPrejoin, TFAllowRejoin } = RoomTemplateInfoFlag;

test("the member information and the chat room admit the same users", async () => {
  const service = await startTestService();
  const host = await service.signIn("13800000001");
  const guest = await service.guest();
  const other = await service.guest("other");

  const attempt = async (client: TestClient, room: string, extra = {}) => {
    const { rescode, needPasswd } = await client.ask(MeetingService.vmtgMtgmgrQueryMeetingMemberInfo, {
      meetingid: room,
    });
    const code = await client.join(room, extra);
    if (code === 0) await client.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(room) });
    return [rescode, needPasswd, code];
  };
  const running = async (template = {}) => {
    const room = service.meeting(host, template);
    await host.join(room);
    return room;
  };

  expect(await attempt(guest, "123456789")).toEqual([3630010, 0, 3630010]);
  for (const status of [3, 4]) {
    const over = service.meeting(host);
    changeMeeting(service.store, over, { status });
    expect(await attempt(guest, over)).toEqual([3630012, 0, 3630012]);
  }
  const early = service.meeting(host, { roomTemplateAuthority: 0, joinpasswd: "123456" });
  expect(await attempt(guest, early)).toEqual([3630011, 0, 3630011]);
  expect(await attempt(host, early)).toEqual([0, 0, 0]);

  const secret = await running({ joinpasswd: "123456" });
  expect(await attempt(guest, secret)).toEqual([0, 1, 10003]);
  expect(await attempt(guest, secret, { JoinPasswd: "123456" })).toEqual([0, 1, 0]);
  keepOut(service.store, secret, guest.uid, "guest");
  expect(await attempt(guest, secret)).toEqual([3630017, 0, 3630017]);
  expect(await attempt(await service.guest(), secret)).toEqual([3630017, 0, 3630017]);
  expect(await attempt(other, secret)).toEqual([0, 1, 10003]);

  const forgiving = await running({ roomTemplateAuthority: TFAllowPrejoin | TFAllowRejoin });
  keepOut(service.store, forgiving, guest.uid, "guest");
  expect(await attempt(guest, forgiving)).toEqual([0, 0, 0]);
  await host.ask(MeetingService.vmtgMtgmgrMeetingLock, { meetingid: forgiving, opertype: 0 });
  expect(await attempt(guest, forgiving)).toEqual([3630013, 0, 10005]);

  const small = await running({ maxmember: 1 });
  expect(await attempt(guest, small)).toEqual([3630015, 0, 10004]);
  expect(await attempt(host, small)).toEqual([0, 0, 0]);
});

test("an invited user needs no password until the host removes him", async () => {
  const service = await startTestService();
  const [host, invited] = [await service.signIn("13800000001"), await service.signIn("13800000002")];
  const room = service.meeting(host, { joinpasswd: "123456", roomTemplateAuthority: TFAllowPrejoin | TFAllowRejoin });
  await host.join(room);
  expect(await invited.join(room)).toBe(10003);
  inviteAccount(service.store, room, invited.uid);
  expect(await invited.join(room)).toBe(0);
  await host.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid: room, member: invited.uid });
  expect(await invited.join(room)).toBe(10003);
  expect(await invited.ask(MeetingService.vmtgMtgmgrQueryMeeting, { meetingid: room })).toMatchObject({
    rescode: 3630002,
  });
});

test("whoever the host removes from a weekly meeting is invited to the next one, unless he leaves the company", async () => {
  const service = await startTestService();
  const company = (...members: string[]) =>
    seed(service.store, {
      companies: [{ key: "a", name: "A", members: members.map((mobile) => ({ name: mobile, mobile })) }],
    });
  await company("13800000001", "13800000002");
  const [host, invited] = [await service.signIn("13800000001"), await service.signIn("13800000002")];
  const room = service.meeting(host, { joinpasswd: "123456" });
  changeMeeting(service.store, room, { cycle: meeting_cycle.week });
  inviteAccount(service.store, room, invited.uid);
  await host.join(room);
  await invited.join(room);
  const isInvited = async () =>
    (await invited.ask(MeetingService.vmtgMtgmgrQueryMeeting, { meetingid: room })).rescode === 0;
  await host.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid: room, member: invited.uid });
  expect(await isInvited()).toBe(false);
  await host.ask(MeetingService.vmtgMtgmgrMeetingEnd, { meetingid: room });
  expect(await isInvited()).toBe(true);

  await host.join(room);
  await invited.join(room);
  await host.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid: room, member: invited.uid });
  await company("13800000001");
  await host.ask(MeetingService.vmtgMtgmgrMeetingEnd, { meetingid: room });
  expect(await isInvited()).toBe(false);
});

test("a guest who was removed from a locked meeting cannot return as another one who seems to be cut off", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree({ times: { seatAfterLoss: 0.1 } });
  const other = await service.guest("another device");
  await other.join(meetingid);
  for (const one of [b, other]) {
    await one.cut();
    await a.event("didChatRoomMemberLeave", ({ members }) => JSON.stringify(members).includes(one.uid));
  }
  await a.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid, member: c.uid });
  const lock = (opertype: 0 | 1) => a.ask(MeetingService.vmtgMtgmgrMeetingLock, { meetingid, opertype });
  await lock(0);
  const { client, answer } = await other.back(service.appOrigin);
  expect(answer).toMatchObject({ success: false });
  expect(await client.join(meetingid)).toBe(10005);
  // Nobody else can have her account.
  expect((await b.back(service.appOrigin)).answer).toMatchObject({ success: true });
  // He may only have been in a tunnel.
  await lock(1);
  expect((await client.back(service.appOrigin)).answer).toMatchObject({ success: true });
});

test("a user who guesses numbers finds no strangers' meetings, and can still join his own", async () => {
  const service = await startTestService();
  const [host, script] = [await service.signIn("13800000001"), await service.signIn("13800000002")];
  const [foreign, own] = [service.meeting(host), service.meeting(script)];
  const ask = async (meetingid: string) =>
    (await script.ask(MeetingService.vmtgMtgmgrQueryMeetingMemberInfo, { meetingid })).rescode;
  stopClock();
  const tried = await Promise.all(Array.from({ length: 450 }, (_, index) => ask(String(100_000_000 + index))));
  expect(tried).toEqual(tried.map((_, index) => (index < 400 ? 3630010 : tryLater)));
  const refused = { rescode: tryLater };
  expect(await script.ask(MeetingService.vmtgMtgmgrMeetingEnd, { meetingid: foreign })).toMatchObject(refused);
  expect(await script.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid: foreign })).toMatchObject(refused);
  expect([await script.join(foreign), await ask(own), await script.join(own)]).toEqual([tryLater, 0, 0]);
});

test("a join that cannot be stored leaves no invisible member behind", async () => {
  const { service, room, a } = await meetingOfThree();
  const late = await service.signIn("13800000004");
  const full = "CREATE TRIGGER full BEFORE INSERT ON attendance BEGIN SELECT RAISE(ABORT, 'full'); END";
  service.store.run(full);
  await expect(late.join(room)).rejects.toThrow("failed");
  const { data } = await a.call("portix_chatto", "fetchMembers", { chatRoomId: Number(room) });
  expect(data).toHaveLength(3);
  service.store.run("DROP TRIGGER full");
  expect(await late.join(room)).toBe(0);
});
