import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { KVMessageContentManager } from "../../../../protocol/KVMessageContentManager";
import type { ValueMap } from "../../../../protocol/values";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVToast } from "../../../core/KVToast";
import { PageStack } from "../../../core/navigation/PageStack";
import { NetUtil } from "../../../core/phone/NetUtil";
import { LocalStorage } from "../../../core/preferences/LocalStorage";
import { signedIn } from "../../../core/signedIn";
import { KVLocaleManager } from "../../../core/texts/KVLocaleManager";
import { connectHost } from "../../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../../platform/channels/recordingHost";
import { testServer } from "../../../requests/testServer";
import { LivingModeMixin } from "../modes/LivingModeMixin";
import { CommonDataModel } from "../state/CommonDataModel";
import { chatPageName, IMMessageBaseModel } from "./IMMessageBaseModel";

const done = { success: true, code: 0, respMsg: "" };
const { packageContent } = KVMessageContentManager;

interface Cause {
  network?: boolean;
  checked?: { rescode: number } | undefined;
  sent?: ValueMap;
}

let host: RecordingHost;
/** The server's answer to checking a text, and the chat's answer to sending a line. */
let checked: Cause["checked"];
let sent: ValueMap | Promise<ValueMap>;

beforeEach(() => {
  checked = { rescode: 0 };
  sent = done;
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer({ CheckSensitiveWord: () => checked }) },
    portix_chatto: {
      init: done,
      sendMessage: () => sent,
      addChatServiceMessageListener: done,
      removeChatServiceMessageListener: done,
    },
    portixlogger: { info: null, error: null, debug: null },
    portixtallyo: { reportTimesEvent: null },
  });
  connectHost(host);
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
  PortixChatto.init({ appId: "1" });
  KVToast.loadingDismiss();
});

/** The chat of room 6. The user is 7. */
function openRoom() {
  const context = new PageStack();
  context.push({ draw: () => "room" });
  const dataModel = new CommonDataModel({ meetingId: "5", roomId: "6" });
  const chat = new IMMessageBaseModel({ context, dataModel, livingMode: new LivingModeMixin() });
  onTestFinished(chat.listen());
  return { chat, dataModel, openPage: () => context.push({ name: chatPageName, draw: () => "chat" }) };
}

async function hear(content: string, user?: number, dataType = 5): Promise<void> {
  const message = {
    sender: { type: "User", id: 8 },
    target: { type: "ChatRoom", id: 6 },
    chatContent: { dataType, content, ...(user && { user: { type: "User", id: user } }) },
  };
  const broadcastName = "portix_chatto_ChatService_messageListener_event";
  host.emit("portix_chatto_event", { broadcastName, methodName: "afterReceivingMessage", broadcastData: message });
  await host.settle();
}

const said = ({ imAllContentBeans }: IMMessageBaseModel) =>
  imAllContentBeans.map(({ senderUid, receiverUid, content }) => [senderUid, receiverUid, content]);

test("keeps lines for everybody or for the user, and logs no texts", async () => {
  const { chat } = openRoom();
  await hear(packageContent("to all"));
  await hear(packageContent("to me alone"), 7);
  await hear(packageContent("to somebody else"), 9);
  await hear("to all, but no JSON");
  await hear("{}");
  await hear(packageContent("to all, but a plain text"), undefined, 0);
  expect(said(chat)).toEqual([
    ["8", "0", "to all"],
    ["8", "7", "to me alone"],
  ]);
  expect(JSON.stringify(host.calls)).not.toMatch(/to (all|me|some)/);
});

test("the red point stays until the chat opens; when it closes, all lines count as read", async () => {
  const { chat, openPage } = openRoom();
  await hear(packageContent("one"));
  expect([chat.hasUnReadContent, chat.popups.displayList.length]).toEqual([true, 1]);
  const page = openPage();
  expect([chat.hasUnReadContent, chat.popups.displayList.length, chat.toUnReadIndex]).toEqual([false, 0, 0]);
  await hear(packageContent("two"));
  page.remove();
  expect([chat.hasUnReadContent, chat.popups.displayList.length, chat.toUnReadIndex]).toEqual([false, 0, 2]);
});

test("a sent line comes after those that arrived before the answer, even if the chat was closed", async () => {
  const { chat, openPage } = openRoom();
  let answer = (_: ValueMap) => {};
  sent = new Promise((resolve) => (answer = resolve));
  const page = openPage();
  const sending = chat.send("mine", "8", "1");
  await vi.waitFor(() => expect(host.calls.some(({ method }) => method === "sendMessage")).toBe(true));
  expect(await chat.send("too early", "0", "2")).toBe(false);
  page.remove();
  await hear(packageContent("before"));
  answer(done);
  expect(await sending).toBe(true);
  expect(said(chat)).toEqual([
    ["8", "0", "before"],
    ["7", "8", "mine"],
  ]);
  const { args } = host.calls.find(({ method }) => method === "sendMessage") ?? {};
  expect(args).toMatchObject({ receiver: { type: "ChatRoom", id: 6 }, chatContent: { user: { type: "User", id: 8 } } });
});

test("whoever comes back to a text for one member, and sends it, goes on writing to him", async () => {
  const { chat, dataModel, openPage } = openRoom();
  dataModel.addMember("8");
  const { draft } = chat;
  const page = openPage();
  draft.choose("8");
  draft.type("half a sentence");
  page.remove();
  const again = openPage();
  await draft.send();
  expect([draft.text, draft.receiverUid]).toEqual(["", "8"]);
  again.remove();
  expect(draft.receiverUid).toBe("0");
});

test("a line is retried with the same uuid if its answer is lost", async () => {
  const { chat } = openRoom();
  let answer = (_: ValueMap) => {};
  sent = new Promise((resolve) => (answer = resolve));
  const sending = chat.send("mine", "0", "1");
  const sendings = () => host.calls.filter(({ method }) => method === "sendMessage");
  await vi.waitFor(() => expect(sendings()).toHaveLength(1));
  sent = done;
  answer({ success: false, code: -1 });
  expect(await sending).toBe(true);
  expect(said(chat)).toEqual([["7", "0", "mine"]]);
  expect(sendings().map(({ args }) => (args as ValueMap).uuid)).toEqual(["1", "1"]);
});

test.each([
  ["only blanks", " \n ", {}, "Sending content is not allowed to be empty"],
  ["501 characters", "a".repeat(501), {}, "this message is too long to send"],
  ["500 characters between blanks", ` ${"a".repeat(500)} `, {}, undefined],
  ["a text while there is no network", "a", { network: false }, "Network is unavailable"],
  ["a text that could not be checked", "a", { checked: undefined }, "Network is unavailable"],
  ["a forbidden word", "a", { checked: { rescode: 3640011 } }, "lllegal cotent detected"],
  ["a word that only the chat refuses", "a", { sent: { success: false, code: 3640011 } }, "lllegal cotent detected"],
  ["a line whose answer is lost", "a", { sent: { success: false, code: -1 } }, "Network is unavailable"],
  ["a line to a room that has ended", "a", { sent: { success: false, code: 3630011 } }, "Meeting not started yet"],
])("%s", async (_, text, cause: Cause, told) => {
  vi.spyOn(NetUtil, "hasNetwork").mockReturnValue(cause.network ?? true);
  if ("checked" in cause) checked = cause.checked;
  sent = cause.sent ?? done;
  const { chat } = openRoom();
  expect(await chat.send(text, "0", "1")).toBe(told === undefined);
  expect(KVToast.current?.text).toBe(told);
  expect(said(chat)).toEqual(told === undefined ? [["7", "0", text]] : []);
  vi.restoreAllMocks();
});

test("the time is shown again after five minutes, and with its date on a new day", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const { chat } = openRoom();
  for (const time of ["10:00:00.000", "10:04:59.999", "10:05:00.000", "23:59:00.000", "24:00:00.000"]) {
    vi.setSystemTime(new Date(`2026-03-01T${time}`));
    await hear(packageContent("a"));
  }
  const labels = ["2026-03-01 10:00", "", "10:05", "23:59", "2026-03-02 00:00"];
  expect(chat.imAllContentBeans.map(({ tipTime }) => tipTime)).toEqual(labels);
});

test("switching off lines over the video also holds for the next room", async () => {
  const first = openRoom().chat;
  await hear(packageContent("one"));
  first.setPopupViewVisible(false);
  expect(first.popups.displayList).toEqual([]);
  const { chat } = openRoom();
  await vi.waitFor(() => expect(chat.switchPopupView).toBe(false));
  await hear(packageContent("two"));
  expect([chat.popups.displayList.length, chat.hasUnReadContent]).toEqual([0, true]);
  await LocalStorage.remove("danmaku");
});
