import { afterEach, beforeEach, expect, test } from "vitest";
import type { ValueMap } from "../../protocol/values";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../requests/testServer";
import { KVMeetingPBModel } from "./KVMeetingPBModel";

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

test("the member list is complete or undefined", async () => {
  answers.QueryMeetingMemberList = ({ pageIndex }: { pageIndex: number }) => ({
    memberStatus: Array.from({ length: pageIndex < 2 ? 20 : 3 }, () => ({})),
  });
  expect(await KVMeetingPBModel.reqMeetingMemberList("5")).toHaveLength(43);
  const { QueryMeetingMemberList } = answers;
  answers.QueryMeetingMemberList = (request: never) =>
    (request as ValueMap).pageIndex === 2 ? undefined : QueryMeetingMemberList(request);
  expect(await KVMeetingPBModel.reqMeetingMemberList("5")).toBeUndefined();
});
