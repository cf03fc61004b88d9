import { afterEach, beforeEach, expect, test } from "vitest";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import type { ValueMap } from "../../protocol/values";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../requests/testServer";
import { KVMeetingPBModel, type MeetingPlan } from "./KVMeetingPBModel";

let answers: TestAnswers;

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  answers = {};
  connectHost(
    recordingHost({
      portix_service: { sendRequestWithParameters: testServer(answers) },
      portixtallyo: { reportMetrics: null, reportTimesEvent: null },
      portixlogger: { info: null },
    }),
  );
  signedIn.change({ uid: "7", companyId: "3" });
});

afterEach(() => {
  signedIn.clear();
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
