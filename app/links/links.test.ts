import type { ReactElement } from "react";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { buildFacts } from "../../protocol/build";
import { Rescode } from "../../protocol/generated/global_pb";
import { joinCodes } from "../../protocol/joinCodes";
import { hidePassword } from "../../protocol/meetingLink";
import { KVDialogUtils } from "../components/readyDialogs/KVDialogUtils";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { KVToast } from "../core/KVToast";
import { type Doors, setDoors } from "../core/navigation/doors";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import type { Page } from "../core/navigation/PageStack";
import { NetUtil } from "../core/phone/NetUtil";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { openLoginPage } from "../login/signIn/KVLoginWidget";
import { refusedInvitation } from "../meetings/join/joinMeeting";
import { openAnonymousJoinPage, openJoinPage } from "../meetings/join/joinPages";
import type { KVAnonymousJoinWidgetState } from "../meetings/join/KVAnonymousJoinWidgetState";
import type { KVMeetingJoinWidgetState } from "../meetings/join/KVMeetingJoinWidgetState";
import { openSchedule } from "../meetings/schedule/KVMeetingCreateEditIndex";
import { connectHost } from "../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../platform/channels/recordingHost";
import { clipboard } from "../platform/clipboard";
import { connectivity } from "../platform/device/connectivity";
import { type TestAnswers, testServer } from "../requests/testServer";
import { keptGuest, keptLink } from "../session/keptLink";
import { keptName } from "../session/keptName";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";
import { JumpManager } from "./JumpManager";
import { KVMeetingJoinUtils } from "./KVMeetingJoinUtils";

const link = "https://app.example/?meetingid=123456789&pwd=&disablemic=1";
const done = { success: true, code: 0 };

let host: RecordingHost;
/** The servers' answers. Tests change them. */
let answers: TestAnswers;
let enterChat: () => object;
/** Simulates that the network is back. */
let returnLine: () => void;
/** The opened doors, with their arguments. */
let opened: Partial<Doors>[];

afterEach(() => {
  vi.useRealTimers();
});

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  vi.spyOn(SDKInitialize, "settled").mockResolvedValue();
  vi.spyOn(connectivity, "now").mockReturnValue("wifi");
  returnLine = () => {};
  vi.spyOn(NetUtil, "listenNetworkStatus").mockImplementation((onNetwork) => {
    returnLine = onNetwork;
    return () => {
      returnLine = () => {};
    };
  });
  answers = { QueryMeetingMemberInfo: () => ({ roomid: "6", channelid: "8", needPasswd: 0 }) };
  enterChat = () => done;
  vi.stubGlobal("navigator", {});
  vi.stubGlobal("fetch", async () => Response.json({ rescode: 0, uid: 70, token: "secret" }));
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer(answers) },
    portix_chatto: { init: done, open: done, close: done, joinChatRoom: () => enterChat(), leaveChatRoom: done },
    portix_acctra: { anonymousLogin: done, anonymousLogout: null, logout: null },
    portixtallyo: { getDeviceID: "device", updateUid: null, reportMetrics: null, reportTimesEvent: null },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
  meetingRoomManager.leave();
  KVToast.loadingDismiss();
  opened = [];
  const lead = (name: keyof Doors) => async () => (facts: object) => {
    opened.push({ [name]: facts });
    return { draw: () => name };
  };
  setDoors({
    meetingRoom: lead("meetingRoom"),
    joinMeeting: lead("joinMeeting"),
    anonymousJoin: lead("anonymousJoin"),
  });
  GlobalStatic.context.push({ draw: () => "home" });
  signedIn.change({ uid: "7", isAnonymous: false });
  UserInfo.userInfo.change({ nick: "Ada" });
  keptLink.meetingUrl = link;
  keptGuest.text = "";
});

const follow = (isAnonymousJoin = false) => JumpManager.go({ link, isAnonymousJoin });

test("a link opens its meeting once, with microphone and camera off", async () => {
  await Promise.all([follow(), follow()]);
  const room = {
    meetingId: "123456789",
    roomId: "6",
    nick: "Ada",
    source: "fromLink",
    closeMic: true,
    closeCamera: true,
  };
  expect(opened).toMatchObject([{ meetingRoom: room }]);
  // Until the room knows its own link, this one leads back after a reload.
  expect(keptLink.meetingUrl).toBe(link);
});

test("a guest's tap takes effect while the start still checks whether a user is signed in", async () => {
  signedIn.clear();
  const told = follow();
  await Promise.all([follow(true), follow()]);
  await told;
  expect(opened).toMatchObject([{ meetingRoom: { meetingId: "123456789" } }]);
  expect(KVToast.current).toBeUndefined();
});

test("whoever signs up while the start still follows his link is asked for his name first", async () => {
  signedIn.clear();
  const signUp = async () => {
    signedIn.change({ uid: "8" });
    UserInfo.userInfo.isNew = true;
    return {};
  };
  onTestFinished(() => {
    UserInfo.userInfo.isNew = false;
  });
  vi.stubGlobal("navigator", { locks: { query: signUp } });
  await follow();
  expect([opened, keptLink.meetingUrl]).toEqual([[], link]);
});

test("if the link lacks the password, the user enters it on the join page", async () => {
  answers.QueryMeetingMemberInfo = () => ({ roomid: "6", needPasswd: 1 });
  await follow();
  const page = {
    meetingId: "123456789",
    showMeetingIdInput: false,
    disableMic: true,
    disableCamera: false,
    nick: "Ada",
  };
  expect(opened).toMatchObject([{ joinMeeting: page }]);
});

test.each<[string, string, boolean, boolean, () => void]>([
  ["nobody is signed in", "User is not logged in", true, false, () => signedIn.clear()],
  [
    "there is no network",
    "Network is unavailable",
    true,
    true,
    () => vi.spyOn(connectivity, "now").mockReturnValue("none"),
  ],
  ["no answer comes", "Network is unavailable", true, true, () => (answers.QueryMeetingMemberInfo = () => undefined)],
  [
    "the sign-in as a guest fails",
    "Anonymous log in failed",
    true,
    true,
    () => vi.stubGlobal("fetch", async () => Response.error()),
  ],
  [
    "the meeting has not begun",
    "Meeting not started yet",
    false,
    true,
    () => (answers.QueryMeetingMemberInfo = () => ({ rescode: 3630011 })),
  ],
])('when %s, the user reads "%s", and the link is kept: %s', async (_, toast, isKept, isGuest, happen) => {
  happen();
  await follow(isGuest);
  expect(KVToast.current?.text).toBe(toast);
  expect(keptLink.meetingUrl).toBe(isKept ? link : "");
  expect(opened).toEqual([]);
});

test("after a refusal, the next guest at this browser does not get the name of the last one", async () => {
  signedIn.change({ uid: "70", isAnonymous: true });
  keptName.keep("123456789", "Gus");
  answers.QueryMeetingMemberInfo = () => ({ rescode: 3630011 });
  await follow(true);
  answers.QueryMeetingMemberInfo = () => ({ roomid: "6", needPasswd: 0 });
  vi.stubGlobal("fetch", async () => Response.json({ rescode: 0, uid: 71, token: "secret" }));
  await follow(true);
  expect(opened).toMatchObject([{ meetingRoom: { nick: "" } }]);
});

const invitation = link.replace("pwd=", `pwd=${hidePassword("123456", buildFacts.linkKey)}`);

/** Opens the guests' join page, or that of signed-in users. */
function openJoin(isGuest: boolean) {
  const page = (isGuest ? openAnonymousJoinPage({}) : openJoinPage({ showMeetingIdInput: true })) as Page;
  const { state } = (page.draw() as ReactElement<{ state: KVAnonymousJoinWidgetState | KVMeetingJoinWidgetState }>)
    .props;
  const close = () => page.dispose?.();
  onTestFinished(close);
  return { state, close };
}

test("after a refusal, the join page has the invitation's number and password until a meeting admits the user", async () => {
  answers.QueryMeetingMemberInfo = () => ({ rescode: Rescode.Meeting_MeetingLock });
  await JumpManager.go({ link: invitation, isAnonymousJoin: true });
  expect(KVToast.current?.text).toBe("Meeting locked");

  const { state, close } = openJoin(true);
  expect(state.meetingId).toBe("123456789");
  Object.assign(answers, { QueryMeetingMemberInfo: () => ({ needPasswd: 1 }), CheckSensitiveWord: () => ({}) });
  state.setNick("Grace");
  vi.spyOn(SDKInitialize, "initLaunch").mockResolvedValue(true);
  const askPassword = vi.fn();
  await state.join(askPassword);
  expect(askPassword).not.toHaveBeenCalled();
  expect(opened).toMatchObject([{ meetingRoom: { meetingId: "123456789" } }]);
  close();
  expect(openJoin(true).state.meetingId).toBe("");
});

test.each([
  ["guest", true],
  ["user", false],
])("after an invitation with an outdated password, a %s is asked for the new one", async (_, isGuest) => {
  Object.assign(answers, { QueryMeetingMemberInfo: () => ({ needPasswd: 1 }), CheckSensitiveWord: () => ({}) });
  vi.spyOn(SDKInitialize, "initLaunch").mockResolvedValue(true);
  enterChat = () => ({ success: false, code: joinCodes.wrongPassword });
  await JumpManager.go({ link: invitation, isAnonymousJoin: isGuest });
  expect(KVToast.current?.text).toBe("Invalid password");

  const { state } = openJoin(isGuest);
  expect(state.meetingId).toBe("123456789");
  state.setNick("Grace");
  enterChat = () => done;
  const askPassword = vi.fn(async () => "654321");
  await state.join(askPassword);
  expect(askPassword).toHaveBeenCalledOnce();
  expect(opened).toMatchObject([{ meetingRoom: { meetingId: "123456789" } }]);
});

test("a password that has changed since a meeting refused its invitation is tried once", async () => {
  answers.QueryMeetingMemberInfo = () => ({ rescode: Rescode.Meeting_MeetingLock });
  await JumpManager.go({ link: invitation, isAnonymousJoin: false });
  answers.QueryMeetingMemberInfo = () => ({ needPasswd: 1 });
  enterChat = () => ({ success: false, code: joinCodes.wrongPassword });
  const askPassword = vi.fn(async () => undefined);
  for (const asked of [0, 1]) {
    const { state, close } = openJoin(false);
    await state.join(askPassword);
    close();
    expect(askPassword).toHaveBeenCalledTimes(asked);
  }
});

test("a refused invitation does not let the next user of the page in", async () => {
  answers.QueryMeetingMemberInfo = () => ({ rescode: Rescode.Meeting_MeetingLock });
  await follow();
  expect(refusedInvitation.current.meetingId).toBe("123456789");
  UserModel.userModelStore.logout();
  expect(refusedInvitation.current).toEqual({});
});

const after = (seconds: number) => new Promise<void>((resolve) => setTimeout(resolve, seconds * 1000));

test("a link waits 15 s for the start and the meeting's answer, and a late answer opens nothing", async () => {
  vi.useFakeTimers();
  vi.spyOn(SDKInitialize, "settled").mockReturnValue(after(10));
  const meeting = answers.QueryMeetingMemberInfo as () => object;
  answers.QueryMeetingMemberInfo = () => after(6).then(meeting);
  const told = follow();
  await vi.advanceTimersByTimeAsync(14_900);
  expect(KVToast.takesTouches).toBe(true);
  await vi.advanceTimersByTimeAsync(100);
  await told;
  expect([KVToast.takesTouches, KVToast.current?.text]).toEqual([false, "Network is unavailable"]);
  await vi.advanceTimersByTimeAsync(5000);
  expect([opened, keptLink.meetingUrl]).toEqual([[], link]);
});

test("once the meeting has answered, its room may open later", async () => {
  vi.useFakeTimers();
  enterChat = () => after(20).then(() => done);
  const joining = follow();
  await vi.advanceTimersByTimeAsync(20_000);
  await joining;
  expect(opened).toMatchObject([{ meetingRoom: { meetingId: "123456789" } }]);
});

test("a link that failed without a network is retried when it is back, unless the user has moved on", async () => {
  const network = vi.spyOn(connectivity, "now").mockReturnValue("none");
  await follow();
  const page = GlobalStatic.context.push({ draw: () => "settings" });
  page.remove();
  network.mockReturnValue("wifi");
  returnLine();
  expect(JumpManager.isUnderway).toBe(false);
  network.mockReturnValue("none");
  await follow();
  network.mockReturnValue("wifi");
  returnLine();
  await expect.poll(() => opened).toMatchObject([{ meetingRoom: { meetingId: "123456789" } }]);
});

test("a room that opens while a link is followed keeps its meeting number", async () => {
  vi.spyOn(SDKInitialize, "settled").mockImplementation(async () => meetingRoomManager.joinMeeting("5"));
  await follow();
  expect(meetingRoomManager.meetingId).toBe("5");
  expect(GlobalStatic.context.top?.page.overlay).toBe(true);
  expect(host.calls.some(({ method }) => method === "joinChatRoom")).toBe(false);
});

test.each([
  ["Meeting ID：123 456 789 Search to join", "123456789"],
  ["1234567890", "123456789"],
  ["call 12345678, then 987654321 or 123456789", "987654321"],
  ["12345678", undefined],
])("for the copied text %j the app offers the number %s", async (text, meetingId) => {
  keptLink.meetingUrl = "";
  const write = vi.spyOn(clipboard, "write").mockResolvedValue(true);
  write.mockClear();
  await KVMeetingJoinUtils.jump2JoinPage(text);
  expect(opened).toEqual(meetingId ? [{ joinMeeting: { meetingId, password: "", showMeetingIdInput: true } }] : []);
  expect(write.mock.calls).toEqual(meetingId ? [["  "]] : []);
  expect(meetingRoomManager.meetingId).toBeUndefined();
});

test.each([
  ["plans a meeting", () => GlobalStatic.context.push(openSchedule({}))],
  ["signs in", openLoginPage],
  ["chooses his name", () => KVDialogUtils.showModifyNick({ defaultName: "Ada", onCheckNameIsValid: () => {} })],
])("a copied number is not offered while the user %s, but after that", async (_, openForm) => {
  keptLink.meetingUrl = "";
  vi.spyOn(clipboard, "read").mockResolvedValue("123456789");
  vi.spyOn(clipboard, "write").mockResolvedValue(true);
  answers.QueryRoomTemplateInfo = () => ({});
  openForm();
  const form = GlobalStatic.context.top;
  const chooser = GlobalStatic.context.push({ draw: () => "time zones" });
  await KVMeetingJoinUtils.checkClipboard({ isBack: true });
  expect(opened).toEqual([]);
  chooser.remove();
  form?.remove();
  await KVMeetingJoinUtils.checkClipboard({ isBack: true });
  expect(opened).toMatchObject([{ joinMeeting: { meetingId: "123456789" } }]);
});

test("the server checks a copied number before it is offered, but not for guests", async () => {
  keptLink.meetingUrl = "";
  const write = vi.spyOn(clipboard, "write").mockResolvedValue(true);
  write.mockClear();
  answers.QueryMeetingMemberInfo = () => ({ rescode: 3630011 });
  await KVMeetingJoinUtils.jump2JoinPage("123456789");
  expect(opened).toEqual([]);
  // The user may want to paste what was no meeting.
  expect(write).not.toHaveBeenCalled();
  signedIn.clear();
  for (const phone of ["+49 151 23456789", "+49 (0)151 23456789", "\u202a+4915123456789\u202c", "tel:+4915123456789"])
    await KVMeetingJoinUtils.jump2JoinPage(phone);
  expect([opened, write.mock.calls]).toEqual([[], []]);
  await KVMeetingJoinUtils.jump2JoinPage("123456789");
  expect(opened).toEqual([{ anonymousJoin: { meetingId: "123456789", password: "" } }]);
  expect(KVToast.current?.text).toBe("Meeting ID entered: 123456789 ");
});
