import { expect, test } from "vitest";
import { allFunctions, MeetingService, type ServerFunction } from "../protocol/catalogue";
import { meetingOfThree } from "./testing/meetingOfThree";
import type { TestClient } from "./testing/TestClient";

/** The code with which each caller is refused: not signed in, a guest and an account outside the meeting, a member. */
const refusals = {
  anyone: [undefined, undefined, undefined, undefined],
  signedIn: [3640002, undefined, undefined, undefined],
  accounts: [3640002, 3630002, undefined, undefined],
  members: [3640002, 3630002, 3630002, undefined],
  // Only the host, or the organiser of a meeting.
  owner: [3640002, 3630002, 3630002, 3630002],
  board: [3640002, 3660001, 3660001, undefined],
};

const allowed: Record<string, keyof typeof refusals> = {
  vmtgMtgmgrGetPresetDoc: "anyone",
  vmtgGrpmgrCheckSensitiveWord: "anyone",
  vmtgMtgmgrQueryMeetingMemberInfo: "signedIn",
  vmtgGrpmgrGetUserinfo: "signedIn",
  vmtgWhiteBoardEndSession: "signedIn",
  vmtgWhiteBoardLoginOut: "signedIn",
  vmtgMtgmgrMeetingJumpstart: "accounts",
  vmtgMtgmgrMeetingOrder: "accounts",
  vmtgMtgmgrQueryMeetingMemberAction: "accounts",
  vmtgMtgmgrQueryMeetingSchedule: "accounts",
  vmtgCreateBlobixToken: "accounts",
  vmtgGrpmgrGetBookAddress: "accounts",
  vmtgGrpmgrGetPersonalName: "accounts",
  vmtgGrpmgrSetNick: "accounts",
  vmtgMtgmgrApplyMemberFAuthority: "members",
  vmtgMtgmgrMeetingInvite: "members",
  vmtgMtgmgrOperateMediaInvite: "members",
  vmtgMtgmgrQueryApplyMemberList: "members",
  vmtgMtgmgrQueryLayout: "members",
  vmtgMtgmgrQueryMeeting: "members",
  vmtgMtgmgrQueryMeetingOnlineMemberList: "members",
  vmtgMtgmgrUpdateMeetingShareStatus: "members",
};

const refusalCodes = new Set([3640002, 3630002, 3660001]);

async function refusal(client: TestClient, called: ServerFunction, fields: object): Promise<number | undefined> {
  const { rescode } = (await client.ask(called, fields as never)) as unknown as { rescode: number };
  return refusalCodes.has(rescode) ? rescode : undefined;
}

test("every function refuses callers without the right to it, and calls in another user's name", async () => {
  const { service, room, a, b } = await meetingOfThree();
  const outside = [await service.connect("none"), await service.guest("other"), await service.signIn("13800000009")];
  for (const called of allFunctions.values()) {
    const isBoard = called.server === "kestova_whiteboard";
    const level = allowed[called.name] ?? (isBoard ? "board" : "owner");
    const fields = { meetingid: room, roomId: room };
    const known = Object.fromEntries(Object.entries(fields).filter(([key]) => key in called.request.field));
    const codes = [];
    for (const client of [...outside, b]) codes.push(await refusal(client, called, known));
    // Only a member who shares may open a whiteboard.
    const expected =
      called.name === "vmtgWhiteBoardCreateSession" ? [...refusals.board.slice(0, 3), 3660001] : refusals[level];
    expect([called.name, codes]).toEqual([called.name, expected]);
    if ("uid" in called.request.field) {
      expect([called.name, await refusal(b, called, { ...known, uid: a.uid })]).toEqual([called.name, 3630002]);
    }
  }
  // Only what a member may do has happened.
  const seen = a.events.map(({ name }) => name);
  expect(seen).toEqual(["VmtgMtgmgrUpdatemeetingMemberMedia", "VmtgMtgmgrMeetingOperateMediaInviteNotify"]);
});

test("only members can use the chat, but everybody can leave it", async () => {
  const { service, room, a, b } = await meetingOfThree();
  const stranger = await service.signIn("13800000009");
  const chatRoomId = Number(room);
  const call = async (client: TestClient, method: string) => {
    const args = {
      chatRoomId,
      uid: Number(a.uid),
      receiver: { id: chatRoomId },
      chatContent: {},
      infos: { nick: "X" },
    };
    return (await client.call("portix_chatto", method, args)).code;
  };
  for (const method of [
    "fetchMembers",
    "fetchOnlineUserInfoList",
    "fetchBasicInfoInChatRoom",
    "setUserInfoInChatRoom",
    "sendMessage",
  ]) {
    const codes = [await call(await service.connect(), method), await call(stranger, method), await call(b, method)];
    expect([method, codes]).toEqual([method, [3640002, 3630002, 0]]);
  }
  expect([await call(await service.connect(), "open"), await call(b, "open")]).toEqual([3640002, 3630002]);
  expect([await call(stranger, "leaveChatRoom"), await call(stranger, "close")]).toEqual([0, 0]);
  const mUserGrps = [{ mGrpType: 1, mGrpId: chatRoomId }];
  const subscription = await stranger.call("portix_service", "subscribeBroadcastWithParameters", { mUserGrps });
  expect(subscription).toMatchObject({ error: expect.any(String), srvResCode: 3630002 });
});

test("an invalid request gets an error code, and changes nothing", async () => {
  const { room: meetingid, a, b, c } = await meetingOfThree();
  const { member } = { member: b.uid };
  const nobody = "999999999";
  const answers = [
    a.ask(MeetingService.vmtgMtgmgrMeetingLock, { meetingid, opertype: 7 }),
    a.ask(MeetingService.vmtgMtgmgrUpdateAllMemberMedia, { meetingid, MemberFAuthority: 255 }),
    a.ask(MeetingService.vmtgMtgmgrInviteMeetingMemberMedia, { meetingid, member, inviteType: 2 }),
    a.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid, member: nobody }),
    a.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid, member: a.uid }),
    a.ask(MeetingService.vmtgMtgmgrUpdateMeetingHost, { meetingid, member: nobody }),
    a.ask(MeetingService.vmtgMtgmgrUpdateMeetingShareStatus, { meetingid, operType: 0, MemberFStatus: 5 }),
  ];
  const codes = (await Promise.all(answers)).map(({ rescode }) => rescode);
  expect(codes).toEqual([3600001, 3600001, 3600001, 3630003, 3630004, 3630003, 3600001]);
  const mRequestData = Uint8Array.of(255, 255, 255);
  const request = { mFunctionName: "vmtgMtgmgrMeetingLock", mRequestData };
  const { mResponseData } = await a.call("portix_service", "sendRequestWithParameters", request);
  expect(Buffer.from(mResponseData as Uint8Array).toString()).toContain("Parameter error");
  expect(c.events).toEqual([]);
});
