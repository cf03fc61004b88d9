import { expect, test } from "vitest";
import { calendarFile } from "./calendarFile";

function monthly(day: string, timeZone: string): string {
  const times = { startTime: `${day} 09:00:00`, endTime: `${day} 10:00:00`, timeZone };
  return calendarFile({ meetingId: "1", title: "Report", ...times, cycleType: 4 }, "keep");
}

test.each([
  ["2026-01-28", "28"],
  ["2026-01-30", "28,29,30;BYSETPOS=-1"],
  ["2026-01-31", "-1"],
])("a monthly meeting that starts on %s takes place on one day of each month", (day, days) => {
  expect(monthly(day, "UTC")).toContain(`\r\nRRULE:FREQ=MONTHLY;BYMONTHDAY=${days}\r\n`);
});

test.each([
  ["Europe/Berlin", "STANDARD", "20251026T030000", "BYMONTH=10;BYDAY=-1SU", "+0200", "+0100"],
  ["America/New_York", "DAYLIGHT", "20260308T020000", "BYMONTH=3;BYDAY=2SU", "-0500", "-0400"],
  ["Australia/Sydney", "DAYLIGHT", "20251005T020000", "BYMONTH=10;BYDAY=1SU", "+1000", "+1100"],
  ["Asia/Shanghai", "STANDARD", "19700101T000000", "", "+0800", "+0800"],
])("the file says when the clocks change in %s", (zone, kind, first, rule, from, to) => {
  const yearly = rule && `RRULE:FREQ=YEARLY;${rule}\r\n`;
  const change = `DTSTART:${first}\r\n${yearly}TZOFFSETFROM:${from}\r\nTZOFFSETTO:${to}`;
  expect(monthly("2026-01-30", zone)).toContain(`\r\nBEGIN:${kind}\r\n${change}\r\nEND:${kind}\r\n`);
});
