import { expect, test } from "vitest";
import { MeetingService as Meeting } from "../../protocol/catalogue";
import { meetingOfThree } from "../testing/meetingOfThree";
import type { TestClient } from "../testing/TestClient";

/** What a member's app knows of everybody's rights, going by the pushes alone. */
class KnownRights {
  private allowed = 3;

  constructor(
    readonly words: Map<string, number>,
    public host: string,
  ) {}

  hear({ events }: TestClient): [string, number][] {
    for (const { name, data } of events) {
      const { member, memberFAuthority: word = 0 } = data as { member: string; memberFAuthority?: number };
      if (/^VmtgMtgmgrUpdatemeetingMember/.test(name)) this.words.set(member, word);
      if (name === "VmtgMtgmgrUpdateMeetingHost") this.host = member;
      if (name === "VmtgMtgmgrUpdateAllMemberMedia") this.forbid(word);
    }
    return [...this.words];
  }

  /** Apps take what was just forbidden, and give nothing back by themselves. */
  private forbid(word: number): void {
    const taken = this.allowed & ~word;
    this.allowed = word;
    for (const [uid, old] of this.words) if (uid !== this.host) this.words.set(uid, old & ~taken);
  }
}

test("after everything that a host and his members do, all know the same rights", async () => {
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

test("the sender's answer comes before the events that his call causes, and these in one order for all", async () => {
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
});

test("a removed member learns why, and the end of the meeting is the last that anybody hears", async () => {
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
