import { create } from "@bufbuild/protobuf";
import { Temporal } from "temporal-polyfill";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { type MeetingSummaryInfo, MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import { MemberInfoSchema } from "../../../protocol/generated/usergroup_pb";
import type { ValueMap } from "../../../protocol/values";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVToast } from "../../core/KVToast";
import { PageStack } from "../../core/navigation/PageStack";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { SDKInitialize } from "../../session/SDKInitialize";
import { KVMeetingUtil } from "../KVMeetingUtil";
import { KVMeetingCreateEditIndexState } from "./KVMeetingCreateEditIndexState";

let answers: TestAnswers;
let host: RecordingHost;
/** The requests that change something, by their names. */
let sent: string[];

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7", companyId: "3" });
  sent = [];
  const takes = (name: string, answer: object) => () => {
    sent.push(name);
    return answer;
  };
  answers = {
    QueryRoomTemplateInfo: () => ({ templateInfo: { joinpasswd: "1234" } }),
    QueryMeetingSchedule: () => ({}),
    QueryMeetingExt: () => ({}),
    QueryMeetingMemberList: () => ({}),
    MeetingOrder: takes("order", { meetingid: "561791179" }),
    MeetingModify: takes("modify", {}),
    MeetingInvite: takes("invite", { rescode: 3600099 }),
  };
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer(answers) },
    portixtallyo: { reportMetrics: null, reportTimesEvent: null },
    portixlogger: { info: null, error: null },
    // There is no phone calendar here, so each call to it fails.
  });
  connectHost(host);
});

afterEach(() => {
  signedIn.clear();
  KVToast.loadingDismiss();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function openForm(state: KVMeetingCreateEditIndexState) {
  const stack = new PageStack();
  stack.push({ draw: () => null });
  return stack.push({ draw: () => null, dispose: () => state.dispose() });
}

test.each(["Android", "iPhone"])(
  "on an %s, a meeting is scheduled once, even if the calendar and the invitations fail",
  async (userAgent) => {
    vi.stubGlobal("navigator", { userAgent, onLine: true });
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    const state = new KVMeetingCreateEditIndexState();
    const page = openForm(state);
    state.room.change({ roomname: " Monday" });
    state.invited = [create(MemberInfoSchema, { name: "Ben" })];
    await Promise.all([state.actionCreateAndEdit(page), state.actionCreateAndEdit(page)]);
    expect(sent).toEqual(["order", "invite"]);
    expect(page.isOpen).toBe(false);
    expect(KVToast.current?.text).toBe("Schedule meeting succeed");
    vi.advanceTimersByTime(800);
    expect(KVToast.current?.text).toBe("Invitation failed");
  },
);

test("a meeting sent before the room's settings load still gets them, and a retry creates no second one", async () => {
  signedIn.clear();
  vi.spyOn(SDKInitialize, "settled").mockImplementation(async () => signedIn.change({ uid: "7", companyId: "3" }));
  const own = { joinpasswd: "1234", maxmember: 30, roomTemplateStatus: 8 };
  answers.QueryRoomTemplateInfo = ({ request }: { request: string }) => (request === "7" ? { templateInfo: own } : {});
  const orders: object[] = [];
  answers.MeetingOrder = (request: object) => {
    orders.push(request);
    return orders.length === 1 ? undefined : { meetingid: "561791179" };
  };
  const state = new KVMeetingCreateEditIndexState();
  const page = openForm(state);
  state.room.change({ roomname: "Monday" });
  await state.actionCreateAndEdit(page);
  expect([page.isOpen, KVToast.current?.text]).toEqual([true, "Network is unavailable"]);
  await state.actionCreateAndEdit(page);
  expect(page.isOpen).toBe(false);
  expect(orders[0]).toMatchObject({ title: "Monday", comId: "3", templateInfo: { ...own, roomname: "Monday" } });
  const requests = host.calls.map(({ args }) => args as ValueMap);
  const [first, second] = requests.filter(({ mFunctionName }) => mFunctionName === "vmtgMtgmgrMeetingOrder");
  expect(first?.mBusinessContext).toMatch(/./);
  expect(second?.mBusinessContext).toBe(first?.mBusinessContext);
});

test("the details of a meeting are shown if it is too far ahead for the lists, but not over another meeting", async () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 15, 12), toFake: ["Date"] });
  const shown: MeetingSummaryInfo[] = [];
  const send = async (begin: string, meeting?: MeetingSummaryInfo) => {
    const state = new KVMeetingCreateEditIndexState(meeting, (details) => shown.push(details));
    if (!meeting) state.setLiveOn(true);
    state.room.change({ roomname: "Monday" });
    state.start.pick(Temporal.PlainDateTime.from(begin));
    await state.actionCreateAndEdit(openForm(state));
  };
  await send("2027-02-14T12:00");
  expect(shown).toEqual([]);
  await send("2027-02-17T12:00");
  const plan = { meetingId: "561791179", roomId: "561791179", originatorUid: "7", joinPasswd: "1234", liveStatus: 1 };
  expect(shown).toMatchObject([plan]);

  await send("2027-01-20T12:00", shown[0]);
  expect(shown).toHaveLength(1);
  await send("2027-04-01T12:00", shown[0]);
  expect(shown).toMatchObject([plan, plan]);

  meetingRoomManager.joinMeeting("5");
  onTestFinished(() => meetingRoomManager.leave());
  await send("2027-04-01T12:00");
  expect(shown).toHaveLength(2);
});

test("a meeting whose password is switched on needs one", async () => {
  answers.QueryRoomTemplateInfo = () => ({ templateInfo: {} });
  const state = new KVMeetingCreateEditIndexState();
  const page = openForm(state);
  state.room.change({ roomname: "Monday", isOpenPassword: true });
  await state.actionCreateAndEdit(page);
  expect([KVToast.current?.text, sent, page.isOpen]).toEqual(["Enter meeting password", [], true]);
  state.room.change({ joinpasswd: "1" });
  await state.actionCreateAndEdit(page);
  expect(sent).toEqual(["order"]);
});

test("a change waits for the room's password, and the form shows every error", async () => {
  const template = answers.QueryRoomTemplateInfo as () => object;
  answers.QueryRoomTemplateInfo = () => undefined;
  const state = new KVMeetingCreateEditIndexState(
    create(MeetingSummaryInfoSchema, {
      meetingId: "5",
      roomId: "5",
      title: "Monday",
      beginTime: "2100-01-04 09:00:00",
    }),
  );
  const page = openForm(state);
  const save = async () => {
    await state.actionCreateAndEdit(page);
    return KVToast.current?.text;
  };
  expect([await save(), sent]).toEqual(["Network is unavailable", []]);
  answers.QueryRoomTemplateInfo = template;
  const modify = answers.MeetingModify as () => object;
  answers.MeetingModify = () => ({ rescode: 3630007, description: "Beyond duration" });
  const renewed = vi.spyOn(KVMeetingUtil, "reqMeetingList");
  expect(await save()).toBe("The meeting would already be over. Please choose a longer duration");
  expect([page.isOpen, state.sending.isBusy]).toEqual([true, false]);
  expect(renewed).toHaveBeenCalledOnce();
  let password = "";
  answers.MeetingModify = ({ templateInfo }: { templateInfo: { joinpasswd: string } }) => {
    password = templateInfo.joinpasswd;
    return modify();
  };
  expect([await save(), password, page.isOpen]).toEqual(["Change meeting succeed", "1234", false]);
});
