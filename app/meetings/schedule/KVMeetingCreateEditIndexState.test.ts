import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import { MemberInfoSchema } from "../../../protocol/generated/usergroup_pb";
import { KVToast } from "../../core/KVToast";
import { PageStack } from "../../core/navigation/PageStack";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { KVMeetingCreateEditIndexState } from "./KVMeetingCreateEditIndexState";

let answers: TestAnswers;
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
  connectHost(
    recordingHost({
      portix_service: { sendRequestWithParameters: testServer(answers) },
      portixtallyo: { reportMetrics: null, reportTimesEvent: null },
      portixlogger: { info: null, error: null },
      // The calendar has no side here: each call to it fails.
    }),
  );
});

afterEach(() => {
  signedIn.clear();
  KVToast.loadingDismiss();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function openForm(state: KVMeetingCreateEditIndexState) {
  const stack = new PageStack();
  stack.push({ draw: () => null });
  return stack.push({ draw: () => null, dispose: () => state.dispose() });
}

test.each(["Android", "iPhone"])(
  "on an %s, a meeting stands without calendar and invitations, and is ordered once",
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

test("a change waits for the room's password, and whatever fails is told on the form", async () => {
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
  answers.MeetingModify = () => ({ rescode: 3630019 });
  expect(await save()).toBeTruthy();
  expect([page.isOpen, state.isBusy]).toEqual([true, false]);
  let password = "";
  answers.MeetingModify = ({ templateInfo }: { templateInfo: { joinpasswd: string } }) => {
    password = templateInfo.joinpasswd;
    return modify();
  };
  expect([await save(), password, page.isOpen]).toEqual(["Change meeting succeed", "1234", false]);
});
