import { beforeEach, expect, test, vi } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { ContentType } from "./messages";
import { ChannelState } from "./observers";
import { PortixChatto } from "./PortixChatto";

const replies: Record<string, unknown> = {};
const answering = (method: string) => [method, () => replies[method] ?? { success: true }];
const methods = [
  ...["init", "joinChatRoom", "fetchMembers", "fetchOnlineUserInfoList", "fetchBasicInfoInChatRoom", "sendMessage"],
  ...["addMemberObserver", "removeMemberObserver", "addChannelStateObserver", "removeChannelStateObserver"],
  ...["addChatServiceMessageListener", "removeChatServiceMessageListener"],
];
const host = recordingHost({
  portix_chatto: Object.fromEntries(methods.map(answering)),
  portixlogger: { info: null, error: null },
});

const callsOf = (channel: string) => host.calls.filter((call) => call.channel === channel);
const sentArgs = () => callsOf("portix_chatto").at(-1)?.args;

async function hearEvent(kind: string, methodName: string, broadcastData: unknown): Promise<void> {
  host.emit("portix_chatto_event", { broadcastName: `portix_chatto_${kind}_event`, methodName, broadcastData });
  await host.settle();
}

beforeEach(async () => {
  for (const method of methods) delete replies[method];
  connectHost(host);
  await PortixChatto.init({ appId: "1234567890" });
  host.calls.length = 0;
});

test("joining sends the password to the room, but not to the log", async () => {
  replies.joinChatRoom = { success: false, code: 4002, respMsg: "Not yet" };
  const answer = await PortixChatto.joinChatRoom({ chatRoomId: "7", extra: { JoinPasswd: "secret" } });
  expect(answer).toEqual({ success: false, code: 4002, message: "Not yet" });
  expect(sentArgs()).toEqual({ chatRoomId: 7, extra: { JoinPasswd: "secret" } });
  expect(callsOf("portixlogger").map(({ args }) => args)).toEqual([
    { tag: "PortixChattoVund", msg: "joinChatRoom roomId: 7" },
  ]);
});

test("members are given by uid, and 100 are fetched by default", async () => {
  replies.fetchMembers = { success: true, data: [{ id: 1 }, "?", { id: 34359738375 }] };
  const { data } = await PortixChatto.fetchMembers({ chatRoomId: "7" });
  expect(data).toEqual(["1", "34359738375"]);
  expect(sentArgs()).toEqual({ chatRoomId: 7, offset: 0, count: 100 });
});

test("the details of the members and of the room", async () => {
  replies.fetchOnlineUserInfoList = { success: true, data: [{ user: { id: 5 }, info: { nick: "Ada" } }] };
  replies.fetchBasicInfoInChatRoom = { success: true, data: { name: "Room", appExtra: "{}" } };
  const members = await PortixChatto.fetchOnlineUserInfoList({ chatRoomId: "7" });
  expect(members.data).toEqual([{ user: "5", info: { nick: "Ada" } }]);
  const room = await PortixChatto.fetchBasicInfoInChatRoom({ chatRoomId: "7" });
  expect(room.data).toEqual({ name: "Room", appExtra: "{}" });
});

test.each([
  ["no map", "7", "ok"],
  ["data of another shape", "7", { success: true, data: "all" }],
  ["no room id", "", { success: true, data: [] }],
])("%s is a failure with one line in the log", async (_, chatRoomId, reply) => {
  replies.fetchMembers = reply;
  expect(await PortixChatto.fetchMembers({ chatRoomId })).toMatchObject({ success: false, code: -1 });
  expect(callsOf("portixlogger").filter(({ method }) => method === "error")).toHaveLength(1);
});

test("a private message names its receiver", async () => {
  await PortixChatto.sendMessage({
    sender: { type: "User", id: "5" },
    receiver: { type: "ChatRoom", id: "7" },
    chatContent: { dataType: ContentType.Signal, content: "hello", user: { type: "User", id: "6" } },
  });
  expect(sentArgs()).toEqual({
    sender: { type: "User", id: 5 },
    receiver: { type: "ChatRoom", id: 7 },
    chatContent: { dataType: 5, content: "hello", user: { type: "User", id: 6 } },
  });
});

test("observers hear who joins, who is removed, and how the connection changes", async () => {
  const observer = { didJoinMembers: vi.fn(), didKickMembers: vi.fn(), onUpdateChannelState: vi.fn() };
  PortixChatto.addChatRoomMemberObserver(observer);
  PortixChatto.addChatRoomMemberObserver(observer);
  PortixChatto.addChannelStateObserver(observer);
  await hearEvent("RoomMember_Observer", "didJoinMembers", { chatRoomId: 7, members: [{ id: 1 }, 5, { id: 2 }] });
  const kick = { chatRoomId: 7, members: [{ id: 1 }], reason: "late", type: 2 };
  await hearEvent("RoomMember_Observer", "didKickMembers", kick);
  await hearEvent("ChannelState_Observer", "onUpdateChannelState", { fromState: 1, toState: 2 });
  await hearEvent("ChannelState_Observer", "onUpdateChannelState", { fromState: 1, toState: 9 });
  PortixChatto.removeChatRoomMemberObserver(observer);
  PortixChatto.removeChannelStateObserver(observer);
  await hearEvent("RoomMember_Observer", "didJoinMembers", { chatRoomId: 7, members: [] });

  expect(observer.didJoinMembers).toHaveBeenCalledExactlyOnceWith("7", ["1", "2"]);
  expect(observer.didKickMembers).toHaveBeenCalledExactlyOnceWith("7", ["1"], undefined, "late", 2);
  expect(observer.onUpdateChannelState).toHaveBeenCalledExactlyOnceWith(
    ChannelState.Connecting,
    ChannelState.Connected,
  );
  expect(callsOf("portix_chatto").map(({ method }) => method)).toEqual([
    "addMemberObserver",
    "addChannelStateObserver",
    "removeMemberObserver",
    "removeChannelStateObserver",
  ]);
});

test("a message reaches the listeners of its conversation, then those of all conversations", async () => {
  const heard: string[] = [];
  const listener = (name: string) => ({ afterReceivingMessage: () => heard.push(name) });
  const [room, other, all] = [listener("room"), listener("other room"), listener("all")];
  PortixChatto.addChatServiceMessageListener(all);
  PortixChatto.addChatServiceMessageListener(room, "7");
  PortixChatto.addChatServiceMessageListener(other, "8");
  const message = { target: { id: 7, type: "ChatRoom" }, chatContent: { dataType: 5, content: "my secret" } };
  await hearEvent("ChatService_messageListener", "afterReceivingMessage", message);
  await hearEvent("ChatService_messageListener", "toString", message);
  PortixChatto.removeChatServiceMessageListener(room, "7");
  await hearEvent("ChatService_messageListener", "afterReceivingMessage", message);
  PortixChatto.cleanAllCallback();
  await hearEvent("ChatService_messageListener", "afterReceivingMessage", message);
  expect(heard).toEqual(["room", "all", "all"]);
  expect(JSON.stringify(callsOf("portixlogger"))).not.toContain("secret");
});
