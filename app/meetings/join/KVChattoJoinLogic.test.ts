import { beforeEach, expect, test, vi } from "vitest";
import type { ValueMap } from "../../../protocol/values";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { KVChattoJoinLogic } from "./KVChattoJoinLogic";

const inside = { success: true, code: 0, respMsg: "" };
const notOpen = { success: false, code: 4002, respMsg: "The chat is not open yet" };
let host = recordingHost();

function chatAnswering(...answers: object[]): void {
  host = recordingHost({
    portix_chatto: { joinChatRoom: () => answers.shift() },
    portixtallyo: { getDeviceID: "device", reportMetrics: null, reportTimesEvent: null },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
}

const attempts = () =>
  host.calls.filter(({ method }) => method === "joinChatRoom").map(({ args }) => (args as ValueMap).extra as ValueMap);

beforeEach(() => KVLocaleManager.localeManager.setLocale("en_US"));

test.each([
  ["admits the user", [inside], 1, { ok: true, message: "" }],
  ["opens a little late", [notOpen, inside], 2, { ok: true, message: "" }],
  ["never opens", [notOpen, notOpen, notOpen], 3, { ok: false, message: "The chat is not open yet" }],
  [
    "has another password",
    [{ success: false, code: 10003 }],
    1,
    { ok: false, isWrongPassword: true, message: "Invalid password" },
  ],
  [
    "was tried too often",
    [{ success: false, code: 429 }],
    1,
    { ok: false, message: "Too many tries. Please wait a minute" },
  ],
  ["cannot be reached", [{ success: false, code: -1 }], 1, { ok: false, message: "Network is unavailable" }],
])("a chat room that %s", async (_, answers, count, result) => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  chatAnswering(...answers);
  const joining = KVChattoJoinLogic.chattoJoinRoom("6", { meetingId: "5", pwd: "4711" });
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  expect(await joining).toMatchObject(result);
  expect(attempts()).toHaveLength(count);
  expect(attempts()[0]).toMatchObject({ MeetingID: "5", JoinPasswd: "4711", lcid: "en_US", deviceid: "device" });
});
