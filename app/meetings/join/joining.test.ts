import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { ClickUtil } from "../../core/ClickUtil";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVToast } from "../../core/KVToast";
import { type RoomFacts, setDoors } from "../../core/navigation/doors";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { connectivity } from "../../platform/device/connectivity";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { keptGuest } from "../../session/keptLink";
import { SDKInitialize } from "../../session/SDKInitialize";
import { UserInfo } from "../../session/UserInfo";
import { quickStart } from "../quickStart";
import { KVAnonymousJoinWidgetState } from "./KVAnonymousJoinWidgetState";
import { KVMeetingJoinWidgetState } from "./KVMeetingJoinWidgetState";

const done = { success: true, code: 0 };
const refused = { success: false, code: 10005 };
const unasked = async () => undefined;

let host = recordingHost();
/** The answers of the meeting, chat room, account and token services. Tests change them. */
let answers: TestAnswers;
let chat: Record<string, unknown>;
let account: Record<string, unknown>;
let token: object | undefined;
let rooms: RoomFacts[];
let asked: string[];

beforeEach(async () => {
  vi.stubGlobal("navigator", {});
  KVLocaleManager.localeManager.setLocale("en_US");
  vi.spyOn(SDKInitialize, "initLaunch").mockResolvedValue(true);
  vi.spyOn(SDKInitialize, "settled").mockResolvedValue();
  vi.spyOn(connectivity, "now").mockReturnValue("wifi");
  for (const key of ["key_koin_meetting_id", "kAnoyNick", "kAnoyMid"]) await LocalStorage.remove(key);
  keptGuest.text = "";
  asked = [];
  answers = {
    CheckSensitiveWord: () => ({}),
    QueryMeetingMemberInfo({ meetingid }: { meetingid: string }) {
      asked.push(meetingid);
      return { roomid: "6", channelid: "8", needPasswd: 0 };
    },
  };
  chat = { init: done, open: done, close: done, joinChatRoom: done, leaveChatRoom: done };
  account = { anonymousLogin: done, anonymousLogout: null };
  token = { rescode: 0, uid: 70, token: "secret" };
  vi.stubGlobal("fetch", async () => (token ? Response.json(token) : Response.error()));
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer(answers) },
    portix_chatto: chat,
    portix_acctra: account,
    portixtallyo: { getDeviceID: "device", updateUid: null, reportMetrics: null, reportTimesEvent: null },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
  meetingRoomManager.leave();
  KVToast.loadingDismiss();
  rooms = [];
  const openRoom = (facts: RoomFacts) => {
    rooms.push(facts);
    return { draw: () => "room" };
  };
  setDoors({ meetingRoom: async () => openRoom });
  GlobalStatic.context.push({ draw: () => "home" });
  signedIn.change({ uid: "7", isAnonymous: false });
  UserInfo.userInfo.change({ nick: "Ada" });
});

const called = (method: string) => host.calls.filter((call) => call.method === method).length;

function joinPage(meetingId?: string) {
  return new KVMeetingJoinWidgetState({
    showMeetingIdInput: true,
    source: "fromJoinMeeting",
    ...(meetingId && { meetingId }),
  });
}

test("a user joins with an 18-digit number, and the next page fills it in", async () => {
  const page = joinPage();
  page.setMeetingId("012345678901234567");
  page.setCloseCamera(true);
  expect(await page.join(unasked)).toBe(false);
  expect(page).toMatchObject({ isJoining: false, refusal: "" });
  expect(asked).toEqual(["12345678901234567"]);
  const devices = { closeMic: false, closeCamera: true };
  expect(rooms).toMatchObject([
    { meetingId: "12345678901234567", roomId: "6", channelId: "8", nick: "Ada", source: "fromJoinMeeting", ...devices },
  ]);
  const next = joinPage();
  await expect.poll(() => next.meetingId).toBe("012345678901234567");
  expect(joinPage("5").meetingId).toBe("5");
});

test("a name from the company's list may be longer than names that users type", async () => {
  signedIn.change({ companyId: "1" });
  onTestFinished(() => signedIn.change({ companyId: "0" }));
  UserInfo.userInfo.change({ name: "Maximiliane von Hohenstein" });
  await joinPage("5").join(unasked);
  const page = joinPage("5");
  page.setNick("Maximiliane Hohenstein");
  meetingRoomManager.leave();
  await page.join(unasked);
  expect(rooms.map(({ nick }) => nick)).toEqual(["Maximiliane von Hohenstein", "Maximiliane Hohenstein"]);
});

test.each<[string, string, () => void]>([
  ["Enter meeting ID", "", () => {}],
  ["Enter correct meeting ID", "000", () => {}],
  ["Network is unavailable", "5", () => vi.spyOn(connectivity, "now").mockReturnValue("none")],
  ["Network is unavailable", "5", () => (answers.QueryMeetingMemberInfo = () => undefined)],
  ["Offending name", "5", () => (answers.CheckSensitiveWord = () => ({ rescode: 3640011 }))],
  ["Meeting not started yet", "5", () => (answers.QueryMeetingMemberInfo = () => ({ rescode: 3630011 }))],
  ["Meeting locked", "5", () => (chat.joinChatRoom = refused)],
])('the page says "%s" and keeps what was typed', async (refusal, meetingId, happen) => {
  const page = joinPage();
  page.setMeetingId(meetingId);
  page.setNick("Countess");
  happen();
  expect(await page.join(unasked)).toBe(false);
  expect(page).toMatchObject({ refusal, isJoining: false, meetingId, nick: "Countess" });
  expect(rooms).toEqual([]);
});

test.each([
  ["the right password", "123456", done, 1, undefined],
  ["a wrong password", "654321", { success: false, code: 10003 }, 0, "Invalid password"],
])("with %s the page closes", async (_, password, answer, opened, toast) => {
  answers.QueryMeetingMemberInfo = () => ({ roomid: "6", needPasswd: 2 });
  chat.joinChatRoom = answer;
  const page = joinPage("5");
  expect(await page.join(async () => password)).toBe(true);
  expect(host.calls.find(({ method }) => method === "joinChatRoom")?.args).toMatchObject({
    extra: { JoinPasswd: password },
  });
  expect(rooms).toHaveLength(opened);
  expect(KVToast.current?.text).toBe(toast);
});

test("an invitation's password is tried once, and only with its own number", async () => {
  answers.QueryMeetingMemberInfo = () => ({ roomid: "6", needPasswd: 2 });
  const tried: unknown[] = [];
  const ask = vi.fn(async () => undefined);
  chat.joinChatRoom = ({ extra }: { extra: { JoinPasswd: string } }) => {
    tried.push(extra.JoinPasswd);
    return { success: false, code: 10003 };
  };
  const page = joinPage();
  page.setMeetingId("123456789", "123456");
  page.setMeetingId("12345678");
  await page.join(ask);
  expect([tried, ask.mock.calls.length]).toEqual([[], 1]);
  page.setMeetingId("123456789");
  await page.join(ask);
  expect([tried, page.refusal]).toEqual([["123456"], "Invalid password"]);
  await page.join(ask);
  expect([tried.length, ask.mock.calls.length]).toEqual([1, 2]);
});

test("a user who closes the password dialog stays on the page", async () => {
  answers.QueryMeetingMemberInfo = () => ({ needPasswd: 1 });
  expect(await joinPage("5").join(unasked)).toBe(false);
  expect(called("joinChatRoom")).toBe(0);
});

test.each<[string, (page: KVMeetingJoinWidgetState) => void]>([
  ["leaves the page", (page) => page.dispose()],
  ["cannot load the room", () => setDoors({ meetingRoom: () => Promise.reject(new TypeError("Failed to fetch")) })],
])("a user who %s during the join does not stay in the meeting", async (_, happen) => {
  const page = joinPage("5");
  chat.joinChatRoom = () => {
    happen(page);
    return done;
  };
  await page.join(unasked);
  expect(rooms).toEqual([]);
  expect(called("leaveChatRoom")).toBe(1);
});

test("two taps join once", async () => {
  const page = joinPage("5");
  await Promise.all([page.join(unasked), page.join(unasked)]);
  expect(called("joinChatRoom")).toBe(1);
});

test("of two joins at the same time the first one wins, unless the user has left its page", async () => {
  const [first, second] = [joinPage("5"), joinPage("50")];
  await Promise.all([first.join(unasked), second.join(unasked)]);
  expect(rooms.map(({ meetingId }) => meetingId)).toEqual(["5"]);
  expect([called("joinChatRoom"), called("leaveChatRoom")]).toEqual([1, 0]);

  meetingRoomManager.leave();
  const joined = Promise.all([first.join(unasked), second.join(unasked)]);
  first.dispose();
  await joined;
  expect(rooms.map(({ meetingId }) => meetingId)).toEqual(["5", "50"]);
});

/** A guest who has filled in the page. */
function guestPage(meetingId = "5") {
  signedIn.clear();
  const page = new KVAnonymousJoinWidgetState({ meetingId });
  page.setNick("Grace");
  return page;
}

test("a guest joins with the typed name and number, and the next page fills them in", async () => {
  const page = guestPage("4");
  page.setMute(true);
  account.anonymousLogin = () => {
    page.setMeetingId("5");
    return done;
  };
  await page.join(unasked);
  expect(signedIn).toMatchObject({ uid: "70", isAnonymous: true });
  const devices = { closeMic: true, closeCamera: true };
  expect(rooms).toMatchObject([{ meetingId: "5", nick: "Grace", source: "fromAnony", ...devices }]);
  const next = new KVAnonymousJoinWidgetState();
  await expect.poll(() => next).toMatchObject({ nick: "Grace", meetingId: "5", isFilledIn: true });
});

test.each<[string, string, boolean, () => void]>([
  ["no answer about the name", "Network is unavailable", false, () => (answers.CheckSensitiveWord = () => undefined)],
  ["a forbidden name", "Offending name", false, () => (answers.CheckSensitiveWord = () => ({ rescode: 3640011 }))],
  ["no guest account", "Anonymous log in failed", false, () => (token = undefined)],
  ["a refused guest account", "Anonymous log in failed", false, () => (token = { rescode: 1 })],
  ["a refused sign-in", "Anonymous log in failed", false, () => (account.anonymousLogin = { success: false, code: 5 })],
  [
    "no answer from the meeting",
    "Network is unavailable",
    true,
    () => (answers.QueryMeetingMemberInfo = () => undefined),
  ],
  [
    "a full meeting",
    "Meeting is full. Please contact the host",
    false,
    () => (answers.QueryMeetingMemberInfo = () => ({ rescode: 3630015 })),
  ],
  ["a locked chat room", "Meeting locked", false, () => (chat.joinChatRoom = refused)],
])('%s: the guest reads "%s"', async (_, refusal, isSignedIn, happen) => {
  const page = guestPage();
  happen();
  await page.join(unasked);
  expect(page).toMatchObject({ refusal, isJoining: false });
  expect(signedIn.uid !== "0").toBe(isSignedIn);
  expect(rooms).toEqual([]);
});

test("a signed-in guest stays signed in when no meeting has the typed number", async () => {
  const page = guestPage("000");
  await page.join(unasked);
  expect(page.refusal).toBe("Enter correct meeting ID");
  expect(signedIn.uid).toBe("70");
});

test("after a reload, a guest signs in as before, and as a new one only if the service refuses him", async () => {
  keptGuest.text = "61 proof";
  const tried: unknown[] = [];
  let answer = { success: false, code: -1 };
  account.anonymousLogin = ({ uid }: { uid: number }) => {
    tried.push(uid);
    return uid === 61 ? answer : done;
  };
  const page = guestPage();
  await page.join(unasked);
  expect([page.refusal, tried]).toEqual(["Network is unavailable", [61]]);
  answer = { success: false, code: 1 };
  await guestPage().join(unasked);
  expect([signedIn.uid, tried]).toEqual(["70", [61, 61, 70]]);
});

test("a blocked device is told when the block ends", async () => {
  token = { rescode: 4, unblocktime: new Date(2026, 2, 5, 14, 7).getTime() };
  const page = guestPage();
  await page.join(unasked);
  expect(page.refusal).toContain("2026/03/05 14:07");
});

test.each<[string, string | undefined, number, () => void]>([
  ["opens a new meeting", undefined, 1, () => {}],
  ["gets no answer", "Quick start failed", 0, () => (answers.MeetingJumpstart = () => undefined)],
  [
    "is refused",
    "Quick start failed,Please try again",
    0,
    () => (answers.MeetingJumpstart = () => ({ rescode: 3600099 })),
  ],
  ["finds the chat room locked", "Meeting locked", 0, () => (chat.joinChatRoom = refused)],
  ["comes before the sign-in", "User is not logged in", 0, () => signedIn.clear()],
])("a quick start that %s", async (_, toast, opened, happen) => {
  vi.spyOn(ClickUtil, "isFastClick").mockReturnValue(false);
  answers.MeetingJumpstart = () => ({ meetingid: "5", roomid: "6", channelid: "8" });
  happen();
  await quickStart();
  expect(KVToast.current?.text).toBe(toast);
  expect(rooms).toHaveLength(opened);
  expect(rooms).toMatchObject(opened ? [{ meetingId: "5", source: "fromQuickStart" }] : []);
});
