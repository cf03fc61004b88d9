import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import type { ValueMap } from "../../protocol/values";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../requests/testServer";
import { KVMeetingPBModel, type MeetingPlan } from "./KVMeetingPBModel";

const { allMeetings, listCycleMeeting } = KVMeetingPBModel;
let host = recordingHost();
let answers: TestAnswers;

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  answers = {};
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer(answers) },
    portixtallyo: { reportMetrics: null, reportTimesEvent: null },
    portixlogger: { info: null },
  });
  connectHost(host);
  signedIn.change({ uid: "7", companyId: "3" });
});

afterEach(() => {
  signedIn.clear();
  vi.useRealTimers();
});

const page = (...titles: string[]) => ({ meetingInfo: titles.map((title) => ({ title, joinPasswd: "4711" })) });
const titles = () => allMeetings.meetings.map(({ title }) => title).join(" ");

test("pages follow each other, and a failure takes nothing away", async () => {
  const asked: unknown[] = [];
  answers.QueryMeetingSchedule = (request: ValueMap) => {
    asked.push(request);
    return request.pageIndex === 0 ? page("a", "b") : page("c");
  };
  await allMeetings.load();
  await allMeetings.load({ pageIndex: 1 });
  expect(titles()).toBe("a b c");
  expect(asked).toMatchObject([{ uid: "7", rows: 100, conds: { member: "7" }, cycleType: 0 }, { pageIndex: 1 }]);
  expect(listCycleMeeting.meetings).toEqual([]);

  answers.QueryMeetingSchedule = () => undefined;
  await allMeetings.load();
  answers.QueryMeetingSchedule = () => ({ rescode: 3600099 });
  expect(await allMeetings.load()).toHaveLength(3);
  answers.QueryMeetingSchedule = () => page("d");
  await allMeetings.load();
  expect(titles()).toBe("d");
  expect(JSON.stringify(host.calls.filter(({ channel }) => channel === "portixlogger"))).not.toContain("4711");
});

test("the next user sees nothing of the last one's meetings, not even of a late answer", async () => {
  answers.QueryMeetingSchedule = () => page("a");
  await allMeetings.load();
  allMeetings.pageIndex = 2;
  const late = allMeetings.load();
  signedIn.change({ uid: "8" });
  expect(allMeetings).toMatchObject({ meetings: [], pageIndex: 0 });
  await late;
  expect(titles()).toBe("");
});

test("a day that the next month lacks runs over into the one after", async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 31, 9, 30), toFake: ["Date"] });
  let asked = {};
  answers.QueryMeetingSchedule = (request: object) => {
    asked = request;
    return page();
  };
  await allMeetings.load();
  expect(asked).toMatchObject({ beginTime: "2026-01-30 09:30:00", endTime: "2026-03-03 09:30:00" });
});

test("members come all or not at all", async () => {
  answers.QueryMeetingMemberList = ({ pageIndex }: { pageIndex: number }) => ({
    memberStatus: Array.from({ length: pageIndex < 2 ? 20 : 3 }, () => ({})),
  });
  expect(await KVMeetingPBModel.reqMeetingMemberList("5")).toHaveLength(43);
  const { QueryMeetingMemberList } = answers;
  answers.QueryMeetingMemberList = (request: never) =>
    (request as ValueMap).pageIndex === 2 ? undefined : QueryMeetingMemberList(request);
  expect(await KVMeetingPBModel.reqMeetingMemberList("5")).toBeUndefined();
});

const plan: MeetingPlan = {
  title: "Monday",
  beginTime: "2026-03-02 09:00:00",
  duration: 1800,
  timeZone: "(UTC+08:00)China Standard Time",
  cycle: meeting_cycle.week,
  isLive: false,
  memberList: ["13800000002"],
  joinpasswd: "4711",
  hostpasswd: "",
  roomTemplateStatus: 15,
  roomTemplateAuthority: 16,
};

test("a new meeting takes as many members as the user's own room", async () => {
  let ordered = {};
  answers.QueryRoomTemplateInfo = () => ({ templateInfo: { maxmember: 30 } });
  answers.MeetingOrder = (request: object) => {
    ordered = request;
    return { meetingid: "5" };
  };
  expect(await KVMeetingPBModel.reqOrderMeeting(plan)).toMatchObject({ rescode: 0, meetingid: "5" });
  const template = { maxmember: 30, roomname: "Monday", joinpasswd: "4711", roomTemplateStatus: 15 };
  expect(ordered).toMatchObject({ title: "Monday", comId: "3", memberList: ["13800000002"], templateInfo: template });
  answers.QueryRoomTemplateInfo = () => undefined;
  const { rescode, description } = await KVMeetingPBModel.reqOrderMeeting(plan);
  expect([rescode !== 0, description]).toEqual([true, "Network is unavailable"]);
});
