/*
 * Checks what reaches the analytics channel after a report has passed through the event
 * definitions, the conversion to texts and the bridge. The host is new for each test, but the uid
 * that `KVReporter` remembers belongs to the module and lasts from one test to the next.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { LocalStorage } from "../preferences/LocalStorage";
import { KVLoginReport } from "./KVLoginReport";
import { KVMeetingReport } from "./KVMeetingReport";
import { KVMeetingRoomMemberReport, KVMeetingRoomReport } from "./KVMeetingRoomReport";
import { KVMetricsReporter } from "./KVMetricsReporter";

let host = recordingHost();

beforeEach(() => {
  // The logger is answered as well, because each report writes a log line before it is sent.
  host = recordingHost({ portixtallyo: { reportTimesEvent: null, reportMetrics: null }, portixlogger: { info: null } });
  connectHost(host);
});

/**
 * Leaves out the log calls, which go over another channel.
 */
const sent = () => host.calls.filter(({ channel }) => channel === "portixtallyo").map(({ args }) => args);

// Each row gives a name, the report to make, the expected id and label, and the exact properties.
// A key missing from a row must be missing from the event: the host's row has no key4 to key7,
// since those are added only when `isSelf` is true.
test.each([
  ["nothing", () => KVMeetingReport.reportHomeShow(), "10201", "0001", {}],
  ["a number as it is", () => KVLoginReport.reportNewLoginbuttonClick(2), "10601", "0002", { key1: 2 }],
  [
    "a success with its state",
    () => KVMeetingReport.reportCameraClick(1, { status: 2 }),
    "10301",
    "0002",
    { key2: "1", key4: "2" },
  ],
  [
    "a failure with its code",
    () => KVMeetingReport.reportCameraClick(2, { code: 5, status: 2 }),
    "10301",
    "0002",
    { key2: "2", key3: "5" },
  ],
  [
    "a failure without a code",
    () => KVMeetingReport.reportWbClick(2, { status: 1 }),
    "10301",
    "0006",
    { key2: "2", key3: "null", key4: "1" },
  ],
  [
    "defaults",
    () => KVMeetingRoomReport.reportMeetingRoomShow(),
    "30101",
    "0001",
    { key1: "0", key2: "2", key3: "1", key4: "1", MeetingID: "" },
  ],
  [
    "what a host may do",
    () => KVMeetingRoomMemberReport.reportMemberClickAction({ clickIndex: 3, isHost: true }),
    "30201",
    "0003",
    { key1: "3", key2: "1", key3: "0", key8: "0", key9: "0", key10: "1", key11: "1", key12: "0", key13: "0" },
  ],
])("an event contains %s", async (_, report, eid, label, property) => {
  // The promise covers the sending, so there is no need to settle the host.
  await report();
  expect(sent()).toEqual([{ uid: 0, eid, label, property }]);
});

test("an automatic sign-in is reported with the type of the last one", async () => {
  // With no type given and none stored, "2" is used. The next call stores "3", which the last one
  // picks up.
  await KVLoginReport.reportLoginCallbackClick("", "1");
  await KVLoginReport.reportLoginCallbackClick("3", "1");
  await KVLoginReport.reportLoginCallbackClick("", "2", 7);
  expect(sent().map((event) => (event as { property: unknown }).property)).toEqual([
    { key1: "2", key2: "1" },
    { key1: "3", key2: "1" },
    { key1: "3", key2: "2", key3: "7" },
  ]);
});

test("all events contain the uid of the first one", async () => {
  await LocalStorage.setInt("kLastLoginedUidKey", 7);
  // Expects uid 0 although 7 is now stored, because an earlier test's report has already fixed the
  // uid.
  await KVMeetingReport.reportHomeShow();
  // Drops the loaded modules, so the next import starts without a remembered uid, as after a
  // restart.
  vi.resetModules();
  const restarted = await import("./KVReporter");
  // The fresh modules have their own channels, which must be connected before the report.
  (await import("../../platform/channels/channels")).connectHost(host);
  await restarted.KVReporter.report("10101", "0001");
  expect(sent()).toMatchObject([{ uid: 0 }, { uid: 7 }]);
});

test("a metric counts the milliseconds of a request", async () => {
  vi.useFakeTimers({ now: 2500, toFake: ["Date"] });
  // 2500 - 1000 gives 1500. The clock is read during the call, so real time may return before the
  // host settles.
  KVMetricsReporter.reportBizServiceWithStartTime(1000, "server", "function", -1);
  vi.useRealTimers();
  // The metric returns no promise to await.
  await host.settle();
  expect(sent()).toEqual([{ scode: 50320, uri: "biz/server/function", consumption: 1500, ret: "-1" }]);
});
