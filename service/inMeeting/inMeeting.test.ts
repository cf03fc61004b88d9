import { expect, test } from "vitest";
import { MeetingService as Meeting } from "../../protocol/catalogue";
import { meetingOfThree } from "../testing/meetingOfThree";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

/** What a member's app knows about all members' rights from the pushes alone. */
class KnownRights {
  private allowed = 3;

  constructor(
    readonly rights: Map<string, number>,
    public host: string,
  ) {}

  hear({ events }: TestClient): [string, number][] {
    for (const { name, data } of events) {
      const { member, memberFAuthority: rights = 0 } = data as { member: string; memberFAuthority?: number };
      if (/^VmtgMtgmgrUpdatemeetingMember/.test(name)) this.rights.set(member, rights);
      if (name === "VmtgMtgmgrUpdateMeetingHost") this.host = member;
      if (name === "VmtgMtgmgrUpdateAllMemberMedia") this.forbid(rights);
    }
    return [...this.rights];
  }

  /** Apps remove the rights that the host has just forbidden, but restore none by themselves. */
  private forbid(rights: number): void {
    const taken = this.allowed & ~rights;
    this.allowed = rights;
    for (const [uid, old] of this.rights) if (uid !== this.host) this.rights.set(uid, old & ~taken);
  }
}

test("after each action of the host and the members, all apps know the same rights", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree();
  const known = new KnownRights(new Map([a, b, c].map(({ uid }) => [uid, uid === a.uid ? 255 : 3])), a.uid);
  const steps: [string, () => Promise<{ rescode: number }>][] = [
    ["mute all", () => a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 2 })],
    ["allow all", () => a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 3 })],
    ["forbid both", () => a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 0 })],
    ["ask", () => b.ask(Meeting.vmtgMtgmgrApplyMemberFAuthority, { meetingid, applyAction: 0, applyType: 0 })],
    [
      "agree",
      () =>
        a.ask(Meeting.vmtgMtgmgrHostHandlerFAuthority, {
          meetingid,
          applyMember: b.uid,
          handlerAction: 1,
          handlerType: 0,
        }),
    ],
    ["ask again", () => c.ask(Meeting.vmtgMtgmgrApplyMemberFAuthority, { meetingid, applyAction: 0, applyType: 1 })],
    ["invite", () => a.ask(Meeting.vmtgMtgmgrInviteMeetingMemberMedia, { meetingid, member: c.uid, inviteType: 1 })],
    [
      "take",
      () => a.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberMedia, { meetingid, member: b.uid, MemberFAuthority: 0 }),
    ],
    [
      "let share",
      () => a.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberShared, { meetingid, member: c.uid, MemberFAuthority: 20 }),
    ],
    ["change host", () => a.ask(Meeting.vmtgMtgmgrUpdateMeetingHost, { meetingid, member: b.uid })],
    ["mute all again", () => b.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 1 })],
  ];
  for (const [step, act] of steps) {
    expect([step, (await act()).rescode]).toEqual([step, 0]);
    const { memberStatus } = await c.ask(Meeting.vmtgMtgmgrQueryMeetingOnlineMemberList, { meetingid });
    const listed = memberStatus.map(({ member, MemberFAuthority }) => [member, MemberFAuthority]);
    expect([step, known.hear(c)]).toEqual([step, listed]);
    c.received.length = 0;
  }
  const late = await service.guest();
  await late.join(meetingid);
  const { memberStatus } = await late.ask(Meeting.vmtgMtgmgrQueryMeetingOnlineMemberList, { meetingid });
  const states = memberStatus.map(({ MemberFAuthority, roleType, sysNoteFlag }) => [
    MemberFAuthority,
    roleType,
    sysNoteFlag,
  ]);
  expect(states).toEqual([
    [255, 0, 0],
    [255, 1, 0],
    [23, 0, 0],
    [1, 0, 0],
  ]);
});

test("a caller gets his answer before the events of his call, and all get these in the same order", async () => {
  const { room: meetingid, a, b, c } = await meetingOfThree();
  const member = b.uid;
  const calls: [() => Promise<unknown>, string[]][] = [
    [() => a.ask(Meeting.vmtgMtgmgrMeetingLock, { meetingid, opertype: 1 }), ["VmtgMtgmgrMeetingLock"]],
    [
      () => a.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberShared, { meetingid, member, MemberFAuthority: 16 }),
      ["VmtgMtgmgrUpdatemeetingMemberShared"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, { meetingid, operType: 0, MemberFStatus: 16 }),
      ["VmtgMtgmgrUpdateMeetingShareStatus"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 0 }),
      ["VmtgMtgmgrUpdateAllMemberMedia"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 3 }),
      ["VmtgMtgmgrUpdateAllMemberMedia", "VmtgMtgmgrUpdatemeetingMemberShared", "VmtgMtgmgrUpdatemeetingMemberMedia"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrHostHandlerFAuthority, { meetingid, applyMember: member, handlerAction: 1 }),
      ["VmtgMtgmgrUpdatemeetingMemberMedia", "VmtgMtgmgrMemberApplyStatusChange"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrInviteMeetingMemberMedia, { meetingid, member, inviteType: 1 }),
      ["VmtgMtgmgrUpdatemeetingMemberMedia"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrOperateMediaInvite, { meetingid, inviteType: 1, operateType: 0 }),
      ["VmtgMtgmgrMeetingOperateMediaInviteNotify"],
    ],
    [
      () => a.ask(Meeting.vmtgMtgmgrApplyMemberFAuthority, { meetingid, applyAction: 1, applyType: 0 }),
      ["VmtgMtgmgrApplyMeetingMemberFAuthority"],
    ],
    [() => a.ask(Meeting.vmtgMtgmgrCreateLayout, { meetingid, memberlist: [member, a.uid] }), ["VmtgMtgmgrLayout"]],
    [
      () => a.ask(Meeting.vmtgMtgmgrUpdateMeetingHost, { meetingid, member }),
      ["VmtgMtgmgrUpdateMeetingHost", "VmtgMtgmgrUpdatemeetingMemberMedia", "VmtgMtgmgrUpdatemeetingMemberShared"],
    ],
    [
      () => a.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) }),
      ["VmtgMtgmgrUpdateMeetingShareStatus", "didChatRoomMemberLeave"],
    ],
  ];
  const expected = [];
  for (const [call, events] of calls) {
    a.received.length = 0;
    await call();
    expected.push(...events);
    await c.event(expected.at(-1) as string);
    expect(a.received[0]).toHaveProperty("answer");
  }
  await b.event("didChatRoomMemberLeave");
  for (const { events } of [b, c]) expect(events.map(({ name }) => name)).toEqual(expected);
  expect(await b.ask(Meeting.vmtgMtgmgrQueryLayout, { meetingid })).toMatchObject({ memberlist: [member] });
});

test("the number of speakers is limited, and a request that cannot be granted stays open", async () => {
  const { room: meetingid, a, b, c } = await meetingOfThree({ maxAudio: 2 });
  const rights = async () => {
    const { memberStatus } = await b.ask(Meeting.vmtgMtgmgrQueryMeetingOnlineMemberList, { meetingid });
    return memberStatus.map(({ MemberFAuthority }) => MemberFAuthority);
  };
  expect(await rights()).toEqual([255, 3, 2]);
  await c.ask(Meeting.vmtgMtgmgrApplyMemberFAuthority, { meetingid, applyAction: 0, applyType: 0 });
  const invited = await a.ask(Meeting.vmtgMtgmgrInviteMeetingMemberMedia, { meetingid, member: c.uid, inviteType: 0 });
  const agreement = { meetingid, applyMember: c.uid, handlerAction: 1, handlerType: 0 };
  const agreed = await a.ask(Meeting.vmtgMtgmgrHostHandlerFAuthority, agreement);
  expect([invited.rescode, agreed.rescode]).toEqual([3640014, 3640014]);
  const { infos } = await a.ask(Meeting.vmtgMtgmgrQueryApplyMemberList, { meetingid });
  expect(infos).toMatchObject([{ member: c.uid, sysNoteFlag: 1 }]);

  for (const MemberFAuthority of [0, 3]) {
    await a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority });
  }
  expect(await rights()).toEqual([255, 3, 2]);
});

test("without a host inside, whoever asks may speak, and the host finds his rule when he is back", async () => {
  const { service, room: meetingid, a, b, c } = await meetingOfThree({ maxAudio: 2, times: { seatAfterLoss: 0.3 } });
  const ask = (client: TestClient) =>
    client.ask(Meeting.vmtgMtgmgrApplyMemberFAuthority, { meetingid, applyAction: 0, applyType: 0 });
  const isGranted = ({ member, result }: { member?: unknown; result?: unknown }) => member === b.uid && result === 1;
  await a.ask(Meeting.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 0 });
  await a.cut();
  await ask(b);
  await b.event("VmtgMtgmgrMemberApplyStatusChange", isGranted);
  // Before he left, his seat was kept for a moment, and he could still answer.
  const told = b.events.map(({ name }) => name);
  expect(told.slice(0, told.indexOf("VmtgMtgmgrMemberApplyStatusChange"))).toContain("didChatRoomMemberLeave");
  expect(await ask(c)).toMatchObject({ rescode: 0 });
  const late = await service.guest("late");
  await late.join(meetingid);
  expect(await ask(late)).toMatchObject({ rescode: 3640014 });

  const host = await service.signIn("13800000001");
  await host.join(meetingid);
  const { memberStatus } = await host.ask(Meeting.vmtgMtgmgrQueryMeetingOnlineMemberList, { meetingid });
  expect(memberStatus.map(({ roleType, MemberFAuthority }) => [roleType, MemberFAuthority])).toEqual([
    [0, 1],
    [0, 1],
    [0, 0],
    [1, 255],
  ]);
});

test("a member who goes on sharing without the right is stopped", async () => {
  const { room: meetingid, a, b, c } = await meetingOfThree({ times: { shareWithoutRight: 0.1 } });
  const allow = (MemberFAuthority: number) =>
    a.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberShared, { meetingid, member: b.uid, MemberFAuthority });
  await allow(252);
  await b.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, { meetingid, operType: 0, MemberFStatus: 4 });
  await allow(0);
  const isEnd = ({ operType }: { operType?: unknown }) => operType === 1;
  expect(await c.event("VmtgMtgmgrUpdateMeetingShareStatus", isEnd)).toMatchObject({ uid: b.uid });
});

test("a meeting that was started at once is open before its host has joined", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const guest = await service.guest();
  const started = await a.ask(Meeting.vmtgMtgmgrMeetingJumpstart, {});
  const { meetingid, meetingUrl } = started;
  expect(started).toMatchObject({
    rescode: 0,
    roomid: meetingid,
    channelid: meetingid,
    memberStatus: { member: a.uid, roleType: 1, MemberFStatus: 3, MemberFAuthority: 255 },
  });
  expect(await guest.join(meetingid)).toBe(0);
  const { meetingStatus } = await guest.ask(Meeting.vmtgMtgmgrQueryMeeting, { meetingid });
  const title = `User ${a.uid}'s meeting room`;
  expect(meetingStatus).toMatchObject({ title, status: 1, ext: { JoinPasswd: "", MeetingUrl: meetingUrl } });
  await a.join(meetingid);
  await a.ask(Meeting.vmtgMtgmgrMeetingLock, { meetingid, opertype: 0 });
  const locked = await guest.ask(Meeting.vmtgMtgmgrQueryMeeting, { meetingid });
  expect(locked).toMatchObject({ meetingStatus: { status: 2 } });
});

test("when a new host ends the meeting, the organiser's open page loads its list again", async () => {
  const { room: meetingid, a, b } = await meetingOfThree();
  await a.ask(Meeting.vmtgMtgmgrUpdateMeetingHost, { meetingid, member: b.uid });
  await a.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  await b.ask(Meeting.vmtgMtgmgrMeetingEnd, { meetingid });
  await a.event("refreshMeetings");
});

test("an organiser who made another member host is host again when she comes back, but not after a lost connection", async () => {
  const { service, room: meetingid, a, b } = await meetingOfThree({ times: { seatAfterLoss: 0.1 } });
  const hosts = async () => {
    const { memberStatus } = await b.ask(Meeting.vmtgMtgmgrQueryMeetingOnlineMemberList, { meetingid });
    return memberStatus.filter(({ roleType }) => roleType === 1).map(({ member }) => member);
  };
  await a.ask(Meeting.vmtgMtgmgrUpdateMeetingHost, { meetingid, member: b.uid });
  await a.cut();
  await b.event("didChatRoomMemberLeave");
  const { client } = await a.back(service.appOrigin);
  expect(await hosts()).toEqual([b.uid]);
  await client.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  const { memberStatus } = await client.ask(Meeting.vmtgMtgmgrQueryMeetingMemberInfo, { meetingid });
  expect(memberStatus).toMatchObject({ roleType: 1, MemberFAuthority: 255 });
  await client.join(meetingid);
  expect(await hosts()).toEqual([a.uid]);
  await b.event("VmtgMtgmgrUpdateMeetingHost", ({ member }) => member === a.uid);

  await client.ask(Meeting.vmtgMtgmgrUpdateMeetingHost, { meetingid, member: b.uid });
  await b.ask(Meeting.vmtgMtgmgrMeetingKickoff, { meetingid, member: a.uid });
  expect(await client.join(meetingid)).toBe(0);
  expect(await hosts()).toEqual([a.uid]);
});

test("a member who leaves loses his place in the host's layout", async () => {
  const { room: meetingid, a, b, c } = await meetingOfThree();
  await a.ask(Meeting.vmtgMtgmgrCreateLayout, { meetingid, memberlist: [b.uid, c.uid, a.uid] });
  await b.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  expect((await c.ask(Meeting.vmtgMtgmgrQueryLayout, { meetingid })).memberlist).toEqual([c.uid, a.uid]);
});

test("a removed member is told why, and the end of the meeting is the last event for all", async () => {
  const { room: meetingid, a, b, c } = await meetingOfThree();
  await a.ask(Meeting.vmtgMtgmgrMeetingKickoff, { meetingid, member: b.uid });
  const removal = { members: [{ id: Number(b.uid) }], type: 1, reason: "You've been moved out and can't rejoin" };
  for (const client of [b, c]) expect(await client.event("didKickMembers")).toMatchObject(removal);
  expect(await b.join(meetingid)).toBe(3630017);
  expect(await a.ask(Meeting.vmtgMtgmgrMeetingEnd, { meetingid })).toMatchObject({ rescode: 0 });
  await c.event("VmtgMtgmgrMeetingEnd");
  await a.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });
  expect(await c.join(meetingid)).toBe(3630012);
  expect(c.events.map(({ name }) => name)).toEqual(["didKickMembers", "VmtgMtgmgrMeetingEnd"]);
});
