import { expect, test } from "vitest";
import {
  VmtgMtgmgrUpdateMeetingShareStatusSchema,
  VmtgMtgmgrUpdatemeetingMemberMediaSchema,
} from "../../../../protocol/generated/broadcast_pb";
import { joinCodes } from "../../../../protocol/joinCodes";
import { screenUid } from "../../../../protocol/uids";
import { openTestRoom } from "./testRoom";

const names = (members: readonly { userName: string }[]) => members.map(({ userName }) => userName);
const connected = { fromState: 1, toState: 2 };

test("a room loads its members with their names, rights and requests", async () => {
  const { room, settle, calls } = openTestRoom({
    members: {
      7: { MemberFAuthority: 3, joinTime: "2024-05-31 09:30:02", nick: "an old name" },
      8: { MemberFAuthority: 1, nick: "Ann" },
      9: { MemberFAuthority: 255, nick: "Zoe", roleType: 1 },
      10: { nick: "User2", sysNoteFlag: 2 },
      11: { nick: "User12" },
      12: { MemberFAuthority: 2, nick: "Cid", joinTime: "2024-05-31 09:30:01" },
    },
  });
  expect(names(room.members.onlineList)).toEqual(["Me"]);
  await settle();
  expect(names(room.members.onlineList)).toEqual(["Me", "Zoe", "Cid", "Ann", "User12", "User2"]);
  expect(names(room.members.speakingList)).toEqual(["Me", "Zoe", "Ann"]);
  expect(names(room.video.videoList)).toEqual(["Zoe", "Cid", "Me"]);
  expect(names(room.requests.requestingList)).toEqual(["User2"]);
  expect(room.requests.applyListRedDot).toBe(true);
  expect(room.meetingUrl).toBe("https://site.example/m?pwd=ab");
  expect(calls.find(({ method }) => method === "setUserInfoInChatRoom")?.args).toEqual({
    chatRoomId: 6,
    infos: { nick: "Me" },
  });
  const log = calls.filter(({ channel }) => channel === "portixlogger").map(({ args }) => JSON.stringify(args));
  expect(log.filter((line) => line.includes("pwd=ab"))).toEqual([]);
});

test("members join, are renamed and leave; what was known before they joined is kept", async () => {
  const { room, meeting, chat, settle } = openTestRoom();
  await settle();
  room.members.setUserVideoStop("8", false);
  room.members.setUserNetworkStatus("8", 1);
  meeting.members[8] = { MemberFAuthority: 3 };
  await chat("didUserInfoSet", { user: { id: 8 }, infos: { nick: "Ann", photo: "https://site.example/a.png" } });
  await chat("didJoinMembers", { members: [{ id: 8 }] });
  const ann = room.members.getUser("8");
  expect(ann).toMatchObject({ userName: "Ann", isVideoOff: false, canUseNetwork: true, hasVideoAuth: true });
  expect(room.members.getUser(screenUid("8"))).toBe(ann);

  await chat("didUserInfoSet", { user: { id: 8 }, infos: { nick: " " } });
  expect(ann).toMatchObject({ userName: "User8", userPortrait: "https://site.example/a.png" });

  room.video.setFullScreenId(screenUid("8"));
  await chat("didChatRoomMemberLeave", { members: [{ id: 8 }] });
  expect(names(room.members.onlineList)).toEqual(["Me"]);
  expect(room.video.fullScreenId).toBeUndefined();
});

test("a stand-in name is not sent to the others", async () => {
  const { room, settle, chat, calls } = openTestRoom();
  await settle();
  room.self.change({ userName: "User7", userPortrait: "https://site.example/a.png" });
  await chat("onUpdateChannelState", connected);
  const told = calls.findLast(({ method }) => method === "setUserInfoInChatRoom");
  expect(told?.args).toEqual({ chatRoomId: 6, infos: { photo: "https://site.example/a.png" } });
});

test("a late answer does not bring back a member who has left", async () => {
  const { room, hold, settle, chat } = openTestRoom({ members: { 7: {}, 8: { MemberFAuthority: 3 }, 9: {} } });
  const goOn = hold("QueryMeetingOnlineMemberList");
  await settle();
  await chat("didChatRoomMemberLeave", { members: [{ id: 8 }] });
  goOn();
  await settle();
  expect(names(room.members.onlineList)).toEqual(["Me", "User9"]);
});

test("a late answer does not overwrite a newer push", async () => {
  const { room, hold, settle, push } = openTestRoom({ members: { 7: {}, 8: { MemberFAuthority: 3 } } });
  const goOn = hold("fetchOnlineUserInfoList");
  await settle();
  await push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "8", memberFAuthority: 0 });
  goOn();
  await settle();
  expect(room.members.getUser("8")?.authority).toBe(0);
});

test("after an interruption the list is reloaded; if that fails, the old one stays", async () => {
  const { room, meeting, failing, chat, settle } = openTestRoom({ members: { 7: {}, 8: {}, 9: {} } });
  await settle();
  const nine = room.members.getUser("9");
  meeting.members = { 7: {}, 9: { MemberFAuthority: 2 }, 10: {} };
  meeting.status = 2;
  failing.add("fetchMembers");
  await chat("onUpdateChannelState", connected);
  expect(names(room.members.onlineList)).toEqual(["Me", "User8", "User9"]);
  failing.clear();
  await chat("onUpdateChannelState", connected);
  expect(names(room.members.onlineList)).toEqual(["Me", "User9", "User10"]);
  expect(room.members.getUser("9")).toBe(nine);
  expect(room.roomIsLock).toBe(true);
});

test("an incomplete list of members removes nobody", async () => {
  const listed = Object.fromEntries(Array.from({ length: 500 }, (_, index) => [index + 7, {}]));
  const { room, settle, chat, meeting } = openTestRoom({ members: listed });
  await settle();
  meeting.members[999] = {};
  await chat("didJoinMembers", { members: [{ id: 999 }] });
  delete meeting.members[999];
  await chat("onUpdateChannelState", connected);
  expect(room.members.onlineList).toHaveLength(501);
});

test("a sharer who leaves stays listed until his share ends", async () => {
  const { room, settle, push, chat } = openTestRoom({ members: { 7: {}, 8: {} } });
  await settle();
  const share = { uid: "8", memberFStatus: 4 };
  await push(VmtgMtgmgrUpdateMeetingShareStatusSchema, { ...share, operType: 0 });
  await chat("didChatRoomMemberLeave", { members: [{ id: 8 }] });
  expect(names(room.members.onlineList)).toEqual(["Me", "User8"]);
  await push(VmtgMtgmgrUpdateMeetingShareStatusSchema, { ...share, operType: 1 });
  expect(names(room.members.onlineList)).toEqual(["Me"]);
});

test("the share of a member who left during an interruption ends", async () => {
  const { room, settle, push, chat, meeting } = openTestRoom({ members: { 7: {}, 8: {} } });
  await settle();
  await push(VmtgMtgmgrUpdateMeetingShareStatusSchema, { uid: "8", memberFStatus: 4, operType: 0 });
  delete meeting.members[8];
  await chat("onUpdateChannelState", connected);
  expect([names(room.members.onlineList), room.share.isSharing]).toEqual([["Me"], false]);
});

test("the user is told why he is out of the meeting", async () => {
  const { room, news, chat, settle } = openTestRoom({ members: { 7: {}, 8: {} } });
  await settle();
  const removal = { operatorUser: { id: 9 }, reason: "You have been removed", type: 1 };
  await chat("didKickMembers", { ...removal, members: [{ id: 8 }] });
  expect(names(room.members.onlineList)).toEqual(["Me"]);
  expect(news.onKickOff).not.toHaveBeenCalled();
  await chat("didKickMembers", { ...removal, members: [{ id: 7 }] });
  expect(news.onKickOff).toHaveBeenCalledExactlyOnceWith("You have been removed");
  await chat("didChatRoomMemberOffline", {});
  await chat("didChatRoomMemberOffline", { code: 3630002, reason: "Permission denied" });
  await chat("didChatRoomMemberOffline", { code: joinCodes.locked, reason: "" });
  expect(news.leaveAndTell.mock.calls.flat()).toEqual([
    "Meeting abnormal please rejoin",
    "Already in meeting",
    "Meeting locked",
  ]);
});

test("a user who was offline then is told when he is back", async () => {
  const { news, chat, settle } = openTestRoom({ members: { 7: {}, 8: {} } });
  await settle();
  await chat("didChatRoomMemberOffline", { code: 3630017, reason: "You have been removed" });
  expect(news.onKickOff).toHaveBeenCalledExactlyOnceWith("You have been removed", true);
  await chat("didChatRoomMemberOffline", { code: 3630012, reason: "Meeting ends" });
  expect(news.onMeetingEnd).toHaveBeenCalledExactlyOnceWith(true);
  expect(news.leaveAndTell).not.toHaveBeenCalled();
});

test("ignores events of other chat rooms, and all events after the room has closed", async () => {
  const { room, stop, chat, settle, news } = openTestRoom({ members: { 7: {}, 8: {} } });
  await settle();
  const everybody = { members: [{ id: 8 }, { id: 7 }] };
  await chat("didChatRoomMemberLeave", { ...everybody, chatRoomId: 60 });
  await chat("didKickMembers", { ...everybody, reason: "", type: 1, chatRoomId: 60 });
  stop();
  await chat("didChatRoomMemberLeave", everybody);
  await chat("didChatRoomMemberOffline", {});
  expect(names(room.members.onlineList)).toEqual(["Me", "User8"]);
  expect(news.onKickOff).not.toHaveBeenCalled();
  expect(news.leaveAndTell).not.toHaveBeenCalled();
});
