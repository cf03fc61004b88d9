import { create } from "@bufbuild/protobuf";
import { beforeEach, expect, test } from "vitest";
import { MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { Invitees } from "./Invitees";

let answers: TestAnswers;

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  answers = {};
  const portix_service = { sendRequestWithParameters: testServer(answers) };
  connectHost(recordingHost({ portix_service, portixtallyo: { reportMetrics: null }, portixlogger: { info: null } }));
});

const meeting = (status: number) => create(MeetingSummaryInfoSchema, { meetingId: "5", status });

test("the invited members stay when a later request is refused or lost", async () => {
  answers.QueryMeetingExt = () => ({ memberInfos: [{ name: "Ben" }] });
  const invitees = new Invitees(meeting(0));
  expect(await invitees.load()).toBeUndefined();
  answers.QueryMeetingExt = () => ({ rescode: 3630013 });
  expect(await invitees.load()).toBe("Meeting locked");
  answers.QueryMeetingExt = () => undefined;
  expect(await invitees.load()).toBe("Network is unavailable");
  expect(invitees.members?.map(({ name }) => name)).toEqual(["Ben"]);
});

test("the invited members of a meeting in progress are not requested", async () => {
  const invitees = new Invitees(meeting(1));
  expect(await invitees.load()).toBeUndefined();
  expect(invitees.members).toEqual([]);
});
