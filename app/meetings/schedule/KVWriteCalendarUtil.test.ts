import { create } from "@bufbuild/protobuf";
import { afterEach, expect, test, vi } from "vitest";
import { MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { KVWriteCalendarUtil } from "./KVWriteCalendarUtil";

afterEach(() => vi.unstubAllEnvs());

test.each([
  // In New York, clocks show 01:00 twice during that night.
  ["Asia/Shanghai", "2027-11-07 14:00:00", "2027-11-07 14:00:00", "2027-11-07 15:00:00"],
  ["America/New_York", "2027-11-07 13:30:00", "2027-11-07 01:30:00", "2027-11-07 02:30:00"],
])("in %s, a meeting goes to the calendar with its own hour", async (timeZoneId, beginTime, startTime, endTime) => {
  vi.stubEnv("TZ", "America/New_York");
  const host = recordingHost({ kv_local_plugin: { removeCalendarEvent: null } });
  connectHost(host);
  const meeting = create(MeetingSummaryInfoSchema, { beginTime, duration: 3600, timeZoneId });
  await KVWriteCalendarUtil.removeCalendar(meeting);
  expect(host.calls[0]?.args).toMatchObject({ startTime, endTime, timeZone: timeZoneId });
});
