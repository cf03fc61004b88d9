import { expect, test } from "vitest";
import { calendarFile } from "./calendarFile";

test.each([
  ["2026-01-28", "28"],
  ["2026-01-30", "28,29,30;BYSETPOS=-1"],
  ["2026-01-31", "-1"],
])("a monthly meeting that starts on %s takes place on one day of each month", (day, days) => {
  const entry = { meetingId: "1", title: "Report", startTime: `${day} 09:00:00`, endTime: `${day} 10:00:00` };
  expect(calendarFile({ ...entry, cycleType: 4 }, "keep")).toContain(`\r\nRRULE:FREQ=MONTHLY;BYMONTHDAY=${days}\r\n`);
});
