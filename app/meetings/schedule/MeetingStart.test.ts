import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { Temporal } from "temporal-polyfill";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { MeetingSummaryInfoSchema, meeting_cycle } from "../../../protocol/generated/global_pb";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { TimeUtil } from "../../core/time/TimeUtil";
import { MeetingStart } from "./MeetingStart";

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
  ])("at %s, a meeting of %s stays where it is", (now, beginTime) => {
    standIn(zone, now);
    const own = TimeUtil.getCurrentZone();
    for (const cycle of Object.values(meeting_cycle).filter((value) => typeof value === "number")) {
      const start = open({ beginTime, orderBeginTime: beginTime, cycle, timeZone: `${own}Here` });
      const shown = start.text;
      for (const [label, name] of [
        ["(UTC-09:30)", "There"],
        [own, "Here"],
      ] as const) {
        start.setZone(label, name);
        expect(start.beginTime).toBe(beginTime);
      }
      expect(start.text).toBe(shown);
      // The week wheel alone begins anew.
      if (cycle === meeting_cycle.once) confirm(start);
      expect(start.beginTime).toBe(beginTime);
    }
  });
});

test("in another zone the wheels begin with that zone's today, and a start is held against the moment", () => {
  standIn("Asia/Shanghai", "2026-07-15T23:00:00Z");
  const start = new MeetingStart();
  start.setZone("(UTC-04:00)", "Eastern Daylight Time");
  expect(start.text).toBe("2026-07-15 19:00");
  expect(start.picker.wheels[0]?.rows[0]).toBe("2026-07-15");
  confirm(start, ([day = 0]) => [day, 20, 2]);
  expect([start.text, start.beginTime]).toEqual(["2026-07-15 20:30", "2026-07-16 08:30:00"]);
  confirm(start, ([day = 0]) => [day, 18, 0]);
  expect(start.text).toBe("2026-07-15 19:00");
});

test("a start that has passed begins with the next quarter, also after midnight", () => {
  standIn("Asia/Shanghai", "2026-07-15T15:46:00Z");
  const start = new MeetingStart();
  expect(start.text).toBe("2026-07-16 00:00");
  expect(start.picker.wheels.map((wheel) => wheel.start)).toEqual([1, 0, 0]);
  vi.setSystemTime("2026-07-15T16:20:00Z");
  expect(start.beginTime).toBe("2026-07-16 00:30:00");
});

test.each([
  [meeting_cycle.day, "00:00"],
  [meeting_cycle.week, "Thursday  00:00"],
  [meeting_cycle.month, "Monthly 16.st  00:00"],
])("ten to midnight on a Wednesday, rule %i offers %s", (cycle, text) => {
  standIn("Asia/Shanghai", "2026-07-15T15:50:00Z");
  const start = new MeetingStart();
  start.setCycle(cycle);
  expect(start.text).toBe(text);
  confirm(start);
  expect([start.text, start.beginTime]).toEqual([text, "2026-07-16 00:00:00"]);
});

test.each([
  ["unchanged", undefined, "2025-12-31 09:00:00"],
  ["an hour later", ([day = 0, hour = 0]) => [day, hour + 1, 0], "2026-03-31 10:00:00"],
] as [string, ((rows: number[]) => number[]) | undefined, string][])(
  "a monthly meeting of the 31st, shown on 28 February and saved %s",
  (_, turn, begin) => {
    standIn("Asia/Shanghai", "2026-02-10T04:00:00Z");
    const monthly = { cycle: meeting_cycle.month, timeZone: "(UTC+08:00)China Standard Time" };
    const start = open({ ...monthly, beginTime: "2026-02-28 09:00:00", orderBeginTime: "2025-12-31 09:00:00" });
    expect(start.text).toBe("Monthly 31.st  09:00");
    confirm(start, turn);
    expect(start.beginTime).toBe(begin);
  },
);

test.each(["", "China", "(UTC+99:00)Nowhere"])("a meeting whose zone is %j has the service's", (timeZone) => {
  standIn("Europe/Berlin", "2026-07-01T12:00:00Z");
  const start = open({ beginTime: "2026-07-15 09:00:00", timeZone });
  expect([start.zoneLabel, start.zoneName, start.text]).toEqual([
    "(UTC+08:00)",
    "China Standard Time",
    "2026-07-15 09:00",
  ]);
});

test("a new meeting's zone is the first of the phone's offset, unless the user was faster", async () => {
  standIn("Europe/Berlin", "2026-07-01T12:00:00Z");
  const [start, changed] = [new MeetingStart(), new MeetingStart()];
  const naming = [start.nameZone(), changed.nameZone()];
  changed.setZone("(UTC+08:00)", "China Standard Time");
  await Promise.all(naming);
  expect([start.zoneLabel, start.zoneName]).toEqual(["(UTC+02:00)", "Eastern European Standard Time"]);
  expect(changed.zoneName).toBe("China Standard Time");
  expect(Temporal.Now.timeZoneId()).toBe("Europe/Berlin");
});
