import { Temporal } from "temporal-polyfill";
import { beforeEach, expect, test } from "vitest";
import { KVLocaleManager } from "../../../core/texts/KVLocaleManager";
import { KVDatePicker } from "./KVDatePicker";
import { KVDayPicker } from "./KVDayPicker";
import { KVMonthPicker } from "./KVMonthPicker";
import { KVTimePicker } from "./KVTimePicker";
import { KVWeekPicker } from "./KVWeekPicker";

beforeEach(() => KVLocaleManager.localeManager.setLocale("en_US"));

/** A Wednesday in a month of 30 days. */
const today = Temporal.PlainDate.from("2026-04-01");

test.each([
  ["tomorrow", KVDatePicker, "2026-04-02T10:15", "2026-04-02 10:15"],
  ["between two quarter hours", KVDatePicker, "2026-04-02T10:16", "2026-04-02 10:30"],
  ["shortly before midnight", KVDatePicker, "2026-04-02T23:50", "2026-04-03 00:00"],
  ["in a year", KVDatePicker, "2027-04-01T09:00", "2027-04-01 09:00"],
  ["later than that", KVDatePicker, "2027-04-02T09:00", "2026-04-01 09:00"],
  ["yesterday", KVDatePicker, "2026-03-31T09:00", "2026-04-01 09:00"],
  ["each day", KVDayPicker, "2026-04-09T09:46", "2026-04-01 10:00"],
  ["each Friday", KVWeekPicker, "2026-03-20T09:10", "2026-04-03 09:15"],
  ["on the 5th", KVMonthPicker, "2026-03-05T09:00", "2026-04-05 09:00"],
  ["on a 31st that this month lacks", KVMonthPicker, "2026-03-31T09:00", "2026-05-31 09:00"],
])("untouched wheels give a meeting %s its own start, or a possible one", (_, picker, current, begin) => {
  const { wheels, finalTime } = picker(Temporal.PlainDateTime.from(current), today);
  expect(wheels.every(({ rows, start }) => start in rows)).toBe(true);
  expect(finalTime(wheels.map(({ start }) => start)).toString({ smallestUnit: "minute" })).toBe(
    begin.replace(" ", "T"),
  );
});

test.each([
  [60 * 60, 60],
  [53 * 60, 60],
  [7 * 60, 0],
  [(24 * 60 - 1) * 60, 24 * 60 - 15],
])("the wheels show a duration of %i seconds as %i minutes", (seconds, minutes) => {
  const { wheels, finalTime } = KVTimePicker(seconds);
  expect(finalTime(wheels.map(({ start }) => start))).toBe(minutes * 60);
});

test("the weekdays start with today", () => {
  expect(KVWeekPicker(today.toPlainDateTime(), today).wheels[0]?.rows.slice(0, 3)).toEqual([
    "Wednesday",
    "Thursday",
    "Friday",
  ]);
});

test("no day of the next 366 is left out", () => {
  const { rows = [] } = KVDatePicker(today.toPlainDateTime(), today).wheels[0] ?? {};
  expect(rows).toEqual(Array.from({ length: 366 }, (_, day) => today.add({ days: day }).toString()));
});
