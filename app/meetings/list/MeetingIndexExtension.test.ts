import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { MeetingListExtension } from "../MeetingListExtension";
import { MeetingIndexExtension, type MeetingListItem } from "./MeetingIndexExtension";
import { meetingSign } from "./meetingSign";

const { timedMeetings, formarttedMeetingList, cycleMeetings } = MeetingIndexExtension;
const host = recordingHost({ portixlogger: { error: null } });

beforeEach(() => {
  connectHost(host);
  KVLocaleManager.localeManager.setLocale("en_US");
  vi.stubEnv("TZ", "Asia/Shanghai");
});
afterEach(() => vi.unstubAllEnvs());

type Facts = MessageInitShape<typeof MeetingSummaryInfoSchema>;

const timed = (facts: Facts[]) =>
  timedMeetings(facts.map((fact, at) => create(MeetingSummaryInfoSchema, { meetingId: String(at), ...fact })));
const read = (items: readonly MeetingListItem[]) =>
  items.map((item) => ("title" in item ? `[${item.title}]` : item.meeting.meetingId)).join(" ");

const monday = "2026-03-02 09:00:00";
const later = "2026-03-02 11:00:00";
const tuesday = "2026-03-03 09:00:00";

test.each<[string, Facts[], string, string]>([
  ["nothing", [], "", ""],
  [
    "meetings out of order",
    [{ beginTime: tuesday }, { beginTime: later }, { beginTime: monday }],
    "[03/02] 2 1 [03/03] 0",
    "[] 2 1 0",
  ],
  [
    "a weekly meeting between two single ones",
    [{ beginTime: monday }, { beginTime: later, cycle: 2 }, { beginTime: "2026-03-02 12:00:00" }],
    "[03/02] 0 [Weekly] 1 [03/02] 2",
    "[] 0 [Weekly] 1 [] 2",
  ],
  [
    "ended and cancelled ones",
    [
      { beginTime: monday, status: 3 },
      { beginTime: later, cycle: 1, status: 4 },
      { beginTime: tuesday, status: 1 },
    ],
    "[03/03] 2",
    "[] 0 [Daily] 1 [] 2",
  ],
])("%s, in sections", (_, facts, byDay, byRule) => {
  const meetings = timed(facts);
  expect(read(formarttedMeetingList(meetings))).toBe(byDay);
  expect(read(cycleMeetings(meetings))).toBe(byRule);
});

test("a meeting around midnight is listed under its local start day", () => {
  vi.stubEnv("TZ", "America/New_York");
  const meetings = timed([{ beginTime: "2026-03-05 09:00:00" }]);
  expect(read(formarttedMeetingList(meetings))).toBe("[03/04] 0");
  expect(meetings[0]?.begin).toBe("2026-03-04 20:00:00");
});

test("a meeting with an unreadable start does not hide the others", async () => {
  const meetings = timed([{ beginTime: "soon" }, { beginTime: monday }, {}]);
  expect(meetings.map(({ meeting }) => meeting.meetingId)).toEqual(["1"]);
  await host.settle();
  expect(host.calls.filter(({ method }) => method === "error")).toHaveLength(2);
});

test.each([
  [1, monday, "", ""],
  [2, "2026-03-01 09:00:00", "Sun.", "周日"],
  [3, monday, "Mon.", "周一"],
  [4, "2026-03-22 09:00:00", "22st.", "22号"],
  [0, monday, "", ""],
])('repeat rule %i from %s on is shown as "%s"', (cycle, begin, english, chinese) => {
  expect(MeetingListExtension.cycleString(cycle, begin)).toBe(english);
  KVLocaleManager.localeManager.setLocale("zh_CN");
  expect(MeetingListExtension.cycleString(cycle, begin)).toBe(chinese);
});

const running = { text: "Sign_in_meeting" };
const streaming = { text: "Index_Living" };
const announced = { text: "Index_Live", isAnnounced: true };
test.each([
  { status: 0, liveStatus: 0, once: undefined, repeating: undefined },
  { status: 1, liveStatus: 0, once: running, repeating: running },
  { status: 1, liveStatus: 2, once: streaming, repeating: streaming },
  { status: 0, liveStatus: 2, once: streaming, repeating: undefined },
  { status: 0, liveStatus: 1, once: announced, repeating: undefined },
  { status: 2, liveStatus: 0, once: undefined, repeating: undefined },
])("the sign of status $status with live stream $liveStatus", ({ status, liveStatus, once, repeating }) => {
  expect(meetingSign({ status, liveStatus, cycle: 0 })).toEqual(once);
  expect(meetingSign({ status, liveStatus, cycle: 2 })).toEqual(repeating);
});
