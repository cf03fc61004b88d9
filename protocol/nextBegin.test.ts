import { Temporal } from "temporal-polyfill";
import { expect, test } from "vitest";
import { meeting_cycle } from "./generated/global_pb";
import { nextBegin } from "./nextBegin";

const { once, day, week, twiceweek, month } = meeting_cycle;
const parse = (time: string) => Temporal.PlainDateTime.from(time);
const timeText = (time: Temporal.PlainDateTime) => time.toString().replace("T", " ");

test.each([
  ["a single meeting keeps its begin", once, "2030-01-01 09:00:00", "2030-02-01 00:00:00", "2030-01-01 09:00:00"],
  ["the first occurrence is still to come", day, "2030-01-05 09:00:00", "2030-01-01 00:00:00", "2030-01-05 09:00:00"],
  ["today's meeting is still running", day, "2030-01-01 09:00:00", "2030-01-20 09:29:59", "2030-01-20 09:00:00"],
  ["today's meeting has just ended", day, "2030-01-01 09:00:00", "2030-01-20 09:30:00", "2030-01-21 09:00:00"],
  ["yesterday's meeting runs past midnight", day, "2030-01-01 23:45:00", "2030-01-20 00:10:00", "2030-01-19 23:45:00"],
  ["weekly", week, "2030-01-01 09:00:00", "2030-01-09 00:00:00", "2030-01-15 09:00:00"],
  ["every two weeks", twiceweek, "2030-01-01 09:00:00", "2030-01-09 00:00:00", "2030-01-15 09:00:00"],
  ["every two weeks, a year later", twiceweek, "2030-01-01 09:00:00", "2031-01-01 00:00:00", "2031-01-14 09:00:00"],
  ["monthly, in a shorter month", month, "2030-01-31 09:00:00", "2030-02-01 00:00:00", "2030-02-28 09:00:00"],
  ["monthly, after the shorter month", month, "2030-01-31 09:00:00", "2030-02-28 10:00:00", "2030-03-31 09:00:00"],
  ["monthly, in a leap year", month, "2031-12-31 09:00:00", "2032-02-01 00:00:00", "2032-02-29 09:00:00"],
])("%s", (_, cycle, begin, now, expected) => {
  const meeting = { begin, duration: 1800, cycle, timeZone: "(UTC+08:00)China Standard Time", timeZoneId: "" };
  expect(timeText(nextBegin(meeting, parse(now)))).toBe(expected);
});

test.each([
  ["(UTC-04:00)Eastern Daylight Time", "", "2026-05-01 03:00:00"],
  ["(UTC-00:00)Greenwich Mean Time", "", "2026-05-01 03:00:00"],
  ["(UTC+08:00)China Standard Time", "", "2026-04-30 03:00:00"],
  ["(UTC+99:00)Nowhere", "", "2026-04-30 03:00:00"],
  ["", "", "2026-04-30 03:00:00"],
  // A new zone that only newer browsers know.
  ["(UTC-04:00)Eastern Daylight Time", "America/Newtown", "2026-05-01 03:00:00"],
  // Summer time ends there on April 5.
  ["(UTC+10:00)Australian Eastern Standard Time", "Australia/Sydney", "2026-04-30 04:00:00"],
])("a monthly meeting keeps its day and hour in its own time zone: %j %s", (timeZone, timeZoneId, expected) => {
  const meeting = { begin: "2026-03-31 03:00:00", duration: 1800, cycle: month, timeZone, timeZoneId };
  expect(timeText(nextBegin(meeting, parse("2026-04-10 00:00:00")))).toBe(expected);
});
