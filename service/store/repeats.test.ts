import { Temporal } from "temporal-polyfill";
import { expect, test } from "vitest";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import { timeText } from "./clock";
import { nextBegin } from "./repeats";

const { once, day, week, twiceweek, month } = meeting_cycle;

test.each([
  ["a single meeting stays where it was", once, "2030-01-01 09:00:00", "2030-02-01 00:00:00", "2030-01-01 09:00:00"],
  ["the first occurrence lies ahead", day, "2030-01-05 09:00:00", "2030-01-01 00:00:00", "2030-01-05 09:00:00"],
  ["today's still runs", day, "2030-01-01 09:00:00", "2030-01-20 09:29:59", "2030-01-20 09:00:00"],
  ["today's has just ended", day, "2030-01-01 09:00:00", "2030-01-20 09:30:00", "2030-01-21 09:00:00"],
  ["over midnight, yesterday's still runs", day, "2030-01-01 23:45:00", "2030-01-20 00:10:00", "2030-01-19 23:45:00"],
  ["weekly", week, "2030-01-01 09:00:00", "2030-01-09 00:00:00", "2030-01-15 09:00:00"],
  ["every two weeks", twiceweek, "2030-01-01 09:00:00", "2030-01-09 00:00:00", "2030-01-15 09:00:00"],
  ["every two weeks, long after", twiceweek, "2030-01-01 09:00:00", "2031-01-01 00:00:00", "2031-01-14 09:00:00"],
  ["monthly, in a shorter month", month, "2030-01-31 09:00:00", "2030-02-01 00:00:00", "2030-02-28 09:00:00"],
  ["monthly, after the shorter month", month, "2030-01-31 09:00:00", "2030-02-28 10:00:00", "2030-03-31 09:00:00"],
  ["monthly, in a leap year", month, "2031-12-31 09:00:00", "2032-02-01 00:00:00", "2032-02-29 09:00:00"],
])("%s", (_, cycle, begin, now, expected) => {
  const next = nextBegin({ begin, duration: 1800, cycle }, Temporal.PlainDateTime.from(now));
  expect(timeText(next)).toBe(expected);
});
