import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { Temporal } from "temporal-polyfill";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { MeetingSummaryInfoSchema, meeting_cycle } from "../../../protocol/generated/global_pb";
import { nextBegin } from "../../../protocol/nextBegin";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { timeText } from "../../core/time/wallClock";
import { MeetingStart } from "./MeetingStart";

const { once, day, week, twiceweek, month } = meeting_cycle;
const [shanghai, berlin, newYork, sydney] = ["Asia/Shanghai", "Europe/Berlin", "America/New_York", "Australia/Sydney"];

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"] });
  KVLocaleManager.localeManager.setLocale("en_US");
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

function standIn(zone: string, now: string): void {
  vi.stubEnv("TZ", zone);
  vi.setSystemTime(now);
}

const open = (meeting: MessageInitShape<typeof MeetingSummaryInfoSchema>) =>
  new MeetingStart(create(MeetingSummaryInfoSchema, meeting));

/** Confirms the sheet of wheels without touching them, or with other rows chosen. */
function confirm(start: MeetingStart, turn: (rows: number[]) => number[] = (rows) => rows): void {
  const { wheels, finalTime } = start.picker;
  start.pick(finalTime(turn(wheels.map((wheel) => wheel.start))));
}

describe.each(["Asia/Shanghai", "Asia/Kathmandu", "Europe/Berlin", "America/New_York"])("in %s", (zone) => {
  test.each([
    ["2026-01-15T12:00:00Z", "2026-07-15 09:00:00"],
    ["2026-07-15T12:00:00Z", "2026-11-10 16:00:00"],
  ])("at %s, a meeting of %s keeps its start in another zone, and a repeating one its hour", (now, beginTime) => {
    standIn(zone, now);
    const local = TimeUtil.otherZoneToLocalZone(beginTime, serverZone).slice(0, -3);
    for (const cycle of [once, day, week, twiceweek, month]) {
      const facts = { timeZone: "(UTC+01:00)Here", timeZoneId: zone, cycle };
      const start = open({ beginTime, orderBeginTime: beginTime, ...facts });
      const { text } = start;
      expect(text.slice(-5)).toBe(local.slice(-5));
      start.setZone("Pacific/Marquesas");
      expect(cycle === once ? start.beginTime : start.text).toBe(cycle === once ? beginTime : text);
      start.setZone(zone);
      expect([start.text, start.beginTime]).toEqual([text, beginTime]);
      confirm(start);
      expect(start.beginTime).toBe(beginTime);
    }
  });
});

test("in another zone, the wheels begin with that zone's today, and a start that has passed there is moved", () => {
  standIn("Asia/Shanghai", "2026-07-15T23:00:00Z");
  const start = new MeetingStart();
  start.setZone(newYork);
  expect(start.text).toBe("2026-07-15 19:00");
  expect(start.picker.wheels[0]?.rows[0]).toBe("2026-07-15");
  confirm(start, ([day = 0]) => [day, 20, 2]);
  expect([start.text, start.beginTime]).toEqual(["2026-07-15 20:30", "2026-07-16 08:30:00"]);
  confirm(start, ([day = 0]) => [day, 18, 0]);
  expect(start.text).toBe("2026-07-15 19:00");
});

test("a start that has passed moves to the next quarter hour, even past midnight", () => {
  standIn("Asia/Shanghai", "2026-07-15T15:46:00Z");
  const start = new MeetingStart();
  expect(start.text).toBe("2026-07-16 00:00");
  expect(start.picker.wheels.map((wheel) => wheel.start)).toEqual([1, 0, 0]);
  vi.setSystemTime("2026-07-15T16:20:00Z");
  expect(start.beginTime).toBe("2026-07-16 00:30:00");
});

test.each([
  [day, "00:00"],
  [week, "Thursday  00:00"],
  [month, "Monthly 16.st  00:00"],
])("at ten to midnight on a Wednesday, repeat rule %i offers %s", (cycle, text) => {
  standIn("Asia/Shanghai", "2026-07-15T15:50:00Z");
  const start = new MeetingStart();
  start.setCycle(cycle);
  expect(start.text).toBe(text);
  confirm(start);
  expect([start.text, start.beginTime]).toEqual([text, "2026-07-16 00:00:00"]);
});

/** The next start in the phone's time, as the service computes it. */
function nextOf({ beginTime: begin, cycle, zone }: MeetingStart): string {
  const plan = { begin, duration: 3600, cycle, timeZone: zone.label, timeZoneId: zone.id };
  const next = nextBegin(plan, Temporal.Now.plainDateTimeISO("+08:00"));
  return TimeUtil.otherZoneToLocalZone(next.toString(), serverZone).slice(0, -3);
}

function inServiceTime(time: string, zone: string): string {
  const moment = Temporal.PlainDateTime.from(time).toZonedDateTime(zone);
  return timeText(moment.withTimeZone("+08:00").toPlainDateTime(), "yyyy-MM-dd HH:mm:ss");
}

test.each([
  [month, shanghai, "2025-12-31 09:00", "2026-02-10T12:00Z", "2026-02-28 09:00", "2026-02-28 15:00"],
  [month, berlin, "2025-12-31 09:00", "2026-04-10T12:00Z", "2026-04-30 09:00", "2026-04-30 15:00"],
  [month, newYork, "2026-01-30 21:00", "2026-02-10T12:00Z", "2026-02-28 21:00", "2026-02-28 15:00"],
  [month, sydney, "2026-01-31 09:00", "2026-06-10T12:00Z", "2026-06-30 09:00", "2026-06-30 15:00"],
  [twiceweek, shanghai, "2026-01-07 09:00", "2026-02-06T12:00Z", "2026-02-18 09:00", "2026-02-18 15:00"],
  [twiceweek, berlin, "2026-01-07 09:00", "2026-06-30T12:00Z", "2026-07-08 09:00", "2026-07-08 15:00"],
  [week, newYork, "2025-07-04 09:00", "2026-02-10T12:00Z", "2026-02-13 09:00", "2026-02-13 15:00"],
  [week, sydney, "2025-07-04 09:00", "2026-02-10T12:00Z", "2026-02-13 09:00", "2026-02-13 15:00"],
  // The old time has passed today, the new one has not.
  [week, berlin, "2026-01-07 09:00", "2026-02-04T12:00Z", "2026-02-11 09:00", "2026-02-04 15:00"],
  [day, shanghai, "2026-01-07 21:00", "2026-02-04T12:00Z", "2026-02-04 21:00", "2026-02-05 15:00"],
  // Summer time starts or ends during the night.
  [day, berlin, "2026-01-07 09:00", "2026-03-28T09:30Z", "2026-03-29 09:00", "2026-03-28 15:00"],
  [day, berlin, "2026-07-07 09:00", "2026-10-24T16:30Z", "2026-10-25 09:00", "2026-10-25 15:00"],
])("rule %i in %s since %s: on %s the next meeting is at %s, and with 15:00 as the new time at %s", (...facts) => {
  const [cycle, zone = "", first, now, next, moved] = facts;
  standIn(zone, now);
  const [orderBeginTime = "", beginTime = ""] = [first, next].map((time) => inServiceTime(time, zone));
  const start = open({ cycle, beginTime, orderBeginTime, timeZoneId: zone });
  expect([start.text.slice(-5), nextOf(start)]).toEqual([next.slice(-5), next]);
  confirm(start);
  expect(start.beginTime).toBe(orderBeginTime);
  confirm(start, (rows) => [...rows.slice(0, -2), 15, 0]);
  expect([start.text.slice(-5), nextOf(start)]).toEqual(["15:00", moved]);
});

/** It takes place on a Sunday, at the end of the weeks that begin on February 2 and 16. */
test.each([
  ["later in such a week", "2026-02-02", "2026-02-06"],
  ["when that day has passed", "2026-02-06", "2026-02-16"],
  ["in a week without it", "2026-02-10", "2026-02-19"],
  ["on its own day", "2026-02-08", "2026-02-16"],
])("a biweekly meeting that moves to another weekday stays in its weeks: %s", (_, today, moved) => {
  standIn("Asia/Shanghai", `${today}T04:00:00Z`);
  const [beginTime, orderBeginTime] = ["2026-02-22 09:00:00", "2026-01-11 09:00:00"];
  const start = open({ cycle: twiceweek, beginTime, orderBeginTime, timeZone: "(UTC+08:00)China Standard Time" });
  const days = Temporal.PlainDate.from(today).until(moved).days;
  confirm(start, ([, ...time]) => [days % 7, ...time]);
  expect(nextOf(start)).toBe(`${moved} 09:00`);
});

test("a meeting whose start has just passed keeps it, unless the user picks another time", () => {
  standIn("Europe/Berlin", "2026-07-15T08:05:00Z");
  const beginTime = "2026-07-15 16:00:00";
  const start = open({ beginTime, timeZone: "(UTC+02:00)Eastern European Standard Time" });
  expect(start.beginTime).toBe(beginTime);
  confirm(start);
  start.setZone(shanghai);
  expect([start.text, start.beginTime]).toEqual(["2026-07-15 16:00", beginTime]);
  confirm(start, ([day = 0, hour = 0]) => [day, hour - 1, 3]);
  expect(start.beginTime).toBe("2026-07-15 16:15:00");
});

test.each([
  ["another day", month, 29, "2026-04-30 09:30:00"],
  ["another rule", week, 0, "2026-04-10 09:30:00"],
])("%s starts a new series", (_, cycle, row, begin) => {
  standIn("Asia/Shanghai", "2026-04-10T00:00:00Z");
  const start = open({
    cycle: month,
    timeZone: "(UTC+08:00)China Standard Time",
    beginTime: "2026-04-30 09:00:00",
    orderBeginTime: "2025-12-31 09:00:00",
  });
  expect(start.text).toBe("Monthly 31.st  09:00");
  start.setCycle(cycle);
  confirm(start, ([, hour = 0]) => [row, hour, 2]);
  expect(start.beginTime).toBe(begin);
});

test.each([
  [month, [4, 9, 0], "2026-11-05 09:00"],
  [day, [9, 0], "2026-10-25 09:00"],
  [week, [0, 9, 0], "2026-10-31 09:00"],
])("a new series by rule %i begins at the picked hour, even if the clocks change before", (cycle, rows, next) => {
  standIn("Europe/Berlin", "2026-10-24T12:00:00Z");
  const start = new MeetingStart();
  start.setCycle(cycle);
  confirm(start, () => rows);
  expect(nextOf(start)).toBe(next);
});

test("a repeating meeting takes place at the picked hour of the zone that the form shows", () => {
  standIn(berlin, "2026-03-25T12:00:00Z");
  const start = new MeetingStart();
  start.setCycle(week);
  start.setZone(shanghai);
  confirm(start, () => [6, 16, 0]);
  expect([start.text, nextOf(start)]).toEqual(["Tuesday  16:00", "2026-03-31 10:00"]);
  start.setZone(newYork);
  expect([start.text, nextOf(start)]).toEqual(["Tuesday  16:00", "2026-03-31 22:00"]);
});

test.each([
  ["an older meeting, without a zone's id,", "", "2026-07-06 16:00:00", "10:00"],
  ["a meeting whose zone has a new name", "Europe/Newtown", "2026-07-06 15:00:00", "09:00"],
])("%s keeps the hour that the list shows", (_, timeZoneId, beginTime, hour) => {
  standIn(berlin, "2026-07-01T12:00:00Z");
  const facts = { beginTime, orderBeginTime: "2026-01-05 16:00:00", cycle: week, timeZoneId };
  const start = open({ ...facts, timeZone: "(UTC+01:00)Central European Standard Time" });
  expect([start.text, nextOf(start), start.zone.id]).toEqual([`Monday  ${hour}`, `2026-07-06 ${hour}`, berlin]);
});

test.each(["", "China", "(UTC+99:00)Nowhere"])("a meeting with the zone %j gets the service's zone", (timeZone) => {
  standIn(berlin, "2026-07-01T12:00:00Z");
  const start = open({ beginTime: "2026-07-15 09:00:00", timeZone });
  const zone = { id: "", label: "(UTC+08:00)", name: "China Standard Time" };
  expect([start.zone, start.text]).toEqual([zone, "2026-07-15 09:00"]);
});

test("the form shows the zone as it is when the meeting begins", () => {
  standIn(berlin, "2026-01-15T12:00:00Z");
  const start = new MeetingStart();
  expect(start.zone).toEqual({ id: berlin, label: "(UTC+01:00)", name: "Central European Standard Time" });
  confirm(start, () => [181, 16, 0]);
  expect(start.text).toBe("2026-07-15 16:00");
  expect(start.zone).toEqual({ id: berlin, label: "(UTC+02:00)", name: "Central European Summer Time" });
});

test.each([
  [day, [2, 2], "02:30"],
  [week, [1, 2, 2], "Sunday  02:30"],
  [twiceweek, [1, 2, 2], "Sunday  02:30"],
  [month, [28, 2, 2], "Monthly 29.st  02:30"],
])("a series by rule %i keeps its hour when summer time skips the first start", (cycle, rows, text) => {
  // Just after midnight, daily meetings start on this day.
  standIn(berlin, cycle === day ? "2026-03-28T23:10:00Z" : "2026-03-28T12:00:00Z");
  const start = new MeetingStart();
  start.setCycle(cycle);
  confirm(start, () => rows);
  expect([start.text, nextOf(start)]).toEqual([text, "2026-03-29 03:30"]);
  vi.setSystemTime("2026-03-29T12:00:00Z");
  expect(nextOf(start).slice(-5)).toBe("02:30");
});
