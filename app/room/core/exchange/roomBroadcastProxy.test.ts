import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import {
  VmtgMtgmgrApplyMeetingMemberFAuthoritySchema,
  VmtgMtgmgrLayoutSchema,
  VmtgMtgmgrMeetingEndSchema,
  VmtgMtgmgrMeetingLockSchema,
  VmtgMtgmgrMeetingOperateMediaInviteNotifySchema,
  VmtgMtgmgrMemberApplyStatusChangeSchema,
  VmtgMtgmgrUpdateAllMemberMediaSchema,
  VmtgMtgmgrUpdateMeetingHostSchema,
  VmtgMtgmgrUpdateMeetingShareStatusSchema,
  VmtgMtgmgrUpdatemeetingMemberMediaSchema,
  VmtgMtgmgrUpdateRoletypeSchema,
} from "../../../../protocol/generated/broadcast_pb";
import { ActionType } from "../../../../protocol/generated/global_pb";
import { QueryMeetingResSchema } from "../../../../protocol/generated/meeting_pb";
import { KVToast } from "../../../core/KVToast";
import { switchCamera, switchMic } from "../ownDevices";
import { openTestRoom } from "./testRoom";

const host = { MemberFAuthority: 255, roleType: 1 };
const member = { MemberFAuthority: 3 };

/** The user with microphone and camera on, and another member. */
async function inMeeting(own: typeof member, other: typeof member = own === host ? member : host) {
  const room = openTestRoom({ members: { 7: own, 8: { ...other, nick: "Ann" } } });
  await room.settle();
  switchMic(room.room, false);
  switchCamera(room.room, false);
  await room.settle();
  KVToast.loadingDismiss();
  return room;
}

test.each<[string, typeof member, number[], string, { mic: boolean; camera: boolean }]>([
  ["mute all", member, [2], "The host has muted the whole audience, you have been muted", { mic: false, camera: true }],
  ["unmute all", member, [2, 3], "The host has unmute the whole audience", { mic: false, camera: true }],
  [
    "forbid all cameras",
    member,
    [1],
    "The host has turned on the camera disabled in the audience, you have been disabled",
    { mic: true, camera: false },
  ],
  [
    "forbid both",
    member,
    [0],
    "The host has muted the whole audience, you have been muted",
    { mic: false, camera: false },
  ],
  ["a host is not affected by his own ban", host, [0], "", { mic: true, camera: true }],
])("%s", async (_, own, words, toast, { mic, camera }) => {
  const { room, push, calls } = await inMeeting(own);
  for (const memberFAuthority of words) await push(VmtgMtgmgrUpdateAllMemberMediaSchema, { memberFAuthority });
  const { isMicOff, isCameraOff } = room.userHardwareState;
  expect([!isMicOff, !isCameraOff, KVToast.current?.text ?? ""]).toEqual([mic, camera, toast]);
  expect(room.self).toMatchObject({ isAudioOff: !mic, isVideoOff: !camera });
  const sent = (method: string) => calls.findLast((call) => call.method === method)?.args;
  expect(sent("stopLocalAudioStream")).toEqual({ stopped: !mic });
  expect(sent("stopLocalVideoStream")).toEqual({ stopped: !camera });
});

test("a device is switched off when its right is lost, and only the user switches it on again", async () => {
  const { room, meeting, push, chat } = await inMeeting(member);
  const devices = room.userHardwareState;
  const media = { member: "7", memberFAuthority: 2, rescode: ActionType.MEMBER_AUDIO_FORBIDDEN };
  await push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, media);
  expect(devices).toMatchObject({ isMicOff: true, isCameraOff: false });
  const muted = "You have been muted by the host, you can click the microphone to apply";
  expect(KVToast.current?.text).toBe(muted);
  await push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "7", memberFAuthority: 3 });
  expect(devices.isMicOff).toBe(true);

  switchMic(room, false);
  // Muted while the connection was lost.
  KVToast.loadingDismiss();
  meeting.members[7] = { MemberFAuthority: 0 };
  await chat("onUpdateChannelState", { fromState: 1, toState: 2 });
  expect(devices).toMatchObject({ isMicOff: true, isCameraOff: true });
  expect(KVToast.current?.text).toBe(muted);
});

test("the host's invitation stays until the user answers or loses the right", async () => {
  const { room, push } = await inMeeting({ MemberFAuthority: 0 });
  room.userHardwareState.change({ isMicOff: true, isCameraOff: true });
  const invited = () => [room.userHardwareState.isMicInvited, room.userHardwareState.isCameraInvited];
  const media = (memberFAuthority: number, rescode = ActionType.EMPTY_ACTION) =>
    push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "7", memberFAuthority, rescode });
  await media(0, ActionType.Meeting_HostInviteAudio);
  expect(invited()).toEqual([false, false]);
  await media(1, ActionType.Meeting_HostInviteAudio);
  await media(3, ActionType.Meeting_HostInviteVideo);
  expect(invited()).toEqual([true, true]);
  await media(2);
  expect(invited()).toEqual([false, true]);
});

test("each request is in the host's list once, in order, and is removed when answered", async () => {
  const { room, push, chat, meeting } = await inMeeting(host, { MemberFAuthority: 0 });
  meeting.members[9] = {};
  await chat("didJoinMembers", { members: [{ id: 9 }] });
  const list = () => room.requests.requestingList.map(({ userId }) => userId);
  const ask = (uid: string, applyType: number, applyAction = 0) =>
    push(VmtgMtgmgrApplyMeetingMemberFAuthoritySchema, { member: uid, applyType, applyAction });
  await ask("9", 1);
  await ask("8", 0);
  await ask("9", 1);
  await ask("9", 0);
  await ask("77", 0);
  expect([list(), room.requests.applyListRedDot]).toEqual([["9", "8"], true]);
  await ask("9", 0, 1);
  await push(VmtgMtgmgrMemberApplyStatusChangeSchema, { member: "8", applyType: 0n, result: 0 });
  expect(list()).toEqual(["9"]);
  // The host has given the right without using the request.
  await push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "9", memberFAuthority: 2 });
  expect(list()).toEqual([]);
  await ask("9", 0);
  await chat("didChatRoomMemberLeave", { members: [{ id: 9 }] });
  expect(list()).toEqual([]);
});

test.each([
  ["agrees", 1, true, "Camera on permitted"],
  ["refuses", 0, false, undefined],
])("the host %s to the user's request", async (_, result, hasVideoAuth, toast) => {
  const { room, push } = await inMeeting({ MemberFAuthority: 0 });
  room.self.change({ sysNoteFlag: 3 });
  await push(VmtgMtgmgrMemberApplyStatusChangeSchema, { member: "7", applyType: 1n, result });
  expect(room.self).toMatchObject({ hasVideoAuth, isRequestingCamera: false, isRequestingMic: true });
  expect(KVToast.current?.text).toBe(toast);
});

test("a meeting has one host, even if pushes about him come twice or out of order", async () => {
  const { room, meeting, push, chat } = await inMeeting(member);
  const hosts = () => room.members.onlineList.filter(({ isHost }) => isHost).map(({ userId }) => userId);
  expect(hosts()).toEqual(["8"]);
  meeting.members = { 7: { ...host }, 8: { ...member } };
  await chat("onUpdateChannelState", { fromState: 1, toState: 2 });
  await push(VmtgMtgmgrUpdateMeetingHostSchema, { member: "7" });
  await push(VmtgMtgmgrUpdateMeetingHostSchema, { member: "7" });
  expect([hosts(), room.members.hostUser]).toEqual([["7"], room.self]);
});

test("a new host keeps the order of the videos, with himself first and the former host last", async () => {
  const { room, push, orders, settle } = openTestRoom({
    members: { 7: member, 8: host, 9: member, 10: member },
    layout: ["8", "9", "7", "10"],
    FAuthority: "1",
  });
  await settle();
  const shown = () => room.video.videoList.map(({ userId }) => userId);
  await push(VmtgMtgmgrLayoutSchema, { memberlist: ["8", "10", "7", "9"] });
  expect([shown(), orders]).toEqual([["8", "10", "7", "9"], []]);

  await push(VmtgMtgmgrUpdateMeetingHostSchema, { member: "7" });
  expect([shown(), orders]).toEqual([["7", "10", "9", "8"], [["7", "10", "9", "8"]]]);

  // The server's push may be older than the host's last change.
  await push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "9", memberFAuthority: 1 });
  await push(VmtgMtgmgrLayoutSchema, { memberlist: ["7", "10", "9", "8"] });
  expect([shown(), orders.length]).toEqual([["7", "10", "8"], 2]);
});

test("a new host sends his order, even if the server has the same one", async () => {
  const { push, orders, settle } = openTestRoom({
    members: { 7: member, 8: host },
    layout: ["7", "8"],
    FAuthority: "1",
  });
  await settle();
  await push(VmtgMtgmgrUpdateMeetingHostSchema, { member: "7" });
  expect(orders).toEqual([["7", "8"]]);
});

test("a video order that failed to send is sent again after the next reload", async () => {
  const { push, orders, failing, chat, meeting } = await inMeeting(host);
  meeting.FAuthority = "1";
  await push(VmtgMtgmgrUpdateAllMemberMediaSchema, { memberFAuthority: 1 });
  failing.add("CreateLayout");
  meeting.members["8"] = member;
  await push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "8", memberFAuthority: 3 });
  await chat("onUpdateChannelState", { fromState: 2, toState: 1 });
  failing.clear();
  await chat("onUpdateChannelState", { fromState: 1, toState: 2 });
  expect(orders).toEqual([["7"], ["7", "8"]]);
});

test("a lock is shown to the user and stored", async () => {
  const { room, push } = await inMeeting(member);
  await push(VmtgMtgmgrMeetingLockSchema, { opertype: 0 });
  expect([room.roomIsLock, KVToast.current?.text]).toEqual([true, "Meeting is locked and others cannot join"]);
  await push(VmtgMtgmgrMeetingLockSchema, { opertype: 1 });
  expect(room.roomIsLock).toBe(false);
});

test("only the host is told that a member will switch his device on later", async () => {
  const later = { member: "8", inviteType: 1, operateType: 0 };
  const asMember = await inMeeting(member);
  await asMember.push(VmtgMtgmgrMeetingOperateMediaInviteNotifySchema, later);
  expect(KVToast.current).toBeUndefined();
  asMember.stop();
  const asHost = await inMeeting(host, member);
  await asHost.push(VmtgMtgmgrMeetingOperateMediaInviteNotifySchema, later);
  expect(KVToast.current?.text).toBe("Ann will turn on camera later");
});

test("a share lasts until the member who shares ends it", async () => {
  const { room, push } = await inMeeting(member);
  const share = (uid: string, operType: number) =>
    push(VmtgMtgmgrUpdateMeetingShareStatusSchema, { uid, operType, memberFStatus: 4 });
  await share("8", 0);
  await share("9", 1);
  expect(room.share).toMatchObject({ isSharing: true, shareUid: "8", isShareScreenModeAudience: true });
  await share("8", 1);
  expect(room.share).toMatchObject({ isSharing: false, isShareScreenModeAudience: false });
});

test("ignores pushes for other meetings", async () => {
  const { room, push, news, calls } = await inMeeting(member);
  calls.length = 0;
  await push(VmtgMtgmgrMeetingLockSchema, { meetingid: "50", opertype: 0 });
  await push(VmtgMtgmgrMeetingEndSchema, { meetingid: "50" });
  await push(VmtgMtgmgrUpdateAllMemberMediaSchema, { meetingid: "50", memberFAuthority: 0 });
  expect([room.roomIsLock, room.rights.allowAudio]).toEqual([false, true]);
  expect(news.onMeetingEnd).not.toHaveBeenCalled();
  expect(JSON.stringify(calls).match(/Dropped/g)).toHaveLength(3);

  // Unless it is the same meeting, joined by another number.
  room.setMeetingInfo(create(QueryMeetingResSchema, { meetingStatus: { meetingid: "50" } }));
  await push(VmtgMtgmgrMeetingLockSchema, { meetingid: "50", opertype: 0 });
  expect(room.roomIsLock).toBe(true);

  // A push without a meeting id is for this meeting, but an end without one is ignored.
  await push(VmtgMtgmgrMeetingLockSchema, { meetingid: "0", opertype: 1 });
  await push(VmtgMtgmgrMeetingEndSchema, { meetingid: "0" });
  expect(room.roomIsLock).toBe(false);
  expect(news.onMeetingEnd).not.toHaveBeenCalled();

  await push(VmtgMtgmgrUpdateRoletypeSchema, { member: "7", Roletype: 4 });
  expect(news.onRoleChanged.mock.lastCall?.[0]).toMatchObject({ member: "7", Roletype: 4 });
  await push(VmtgMtgmgrMeetingEndSchema, {});
  expect(news.onMeetingEnd).toHaveBeenCalledTimes(1);
});
