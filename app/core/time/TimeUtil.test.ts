import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { KVLocaleManager } from "../texts/KVLocaleManager";
import { TimeUtil } from "./TimeUtil";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"] });
  KVLocaleManager.localeManager.setLocale("en_US");
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const server = "(UTC+08:00)";

describe.each([
  { zone: "Asia/Kathmandu", winter: "(UTC+05:45)", summer: "(UTC+05:45)", january: "06:45", july: "06:45" },
  { zone: "America/St_Johns", winter: "(UTC-03:30)", summer: "(UTC-02:30)", january: "21:30", july: "22:30" },
  { zone: "UTC", winter: "(UTC-00:00)", summer: "(UTC-00:00)", january: "01:00", july: "01:00" },
  { zone: "Europe/Berlin", winter: "(UTC+01:00)", summer: "(UTC+02:00)", january: "02:00", july: "03:00" },
  // Reported by browsers that do not know their time zone.
  { zone: "Etc/Unknown", winter: "(UTC-00:00)", summer: "(UTC-00:00)", january: "01:00", july: "01:00" },
])("a device in $zone", ({ zone, winter, summer, january, july }) => {
  beforeEach(() => {
    vi.stubEnv("TZ", zone);
  });

  test("shows its current offset", () => {
    vi.setSystemTime("2026-01-15T12:00:00Z");
    expect(TimeUtil.getCurrentZone()).toBe(winter);
    vi.setSystemTime("2026-07-15T12:00:00Z");
    expect(TimeUtil.getCurrentZone()).toBe(summer);
  });

  test.each(["2026-01-15T12:00:00Z", "2026-07-15T12:00:00Z"])("shows the server's times as of %s", (now) => {
    vi.setSystemTime(now);
    for (const [day, hour] of [
      ["2026-01-15", january],
      ["2026-07-15", july],
    ]) {
      expect(TimeUtil.otherZoneToLocalZone(`${day} 09:00:00`, server).slice(11)).toBe(`${hour}:00`);
    }
  });
});

test.each([
  ["2021-03-01 08:00:00", server, "2021-03-01T00:00:00Z"],
  ["2021-03-01", server, "2021-02-28T16:00:00Z"],
  ["2021-03-01T08:00:00+08:00", "(UTC-00:00)", "2021-03-01T00:00:00Z"],
  ["2021-03-01 08:00:00", "China", "2021-03-01T08:00:00Z"],
])("%s at %s is %s", (time, zone, moment) => {
  expect(TimeUtil.getMoment(time, zone).toString()).toBe(moment);
});

test("a text that is not a time throws an error", () => {
  expect(() => TimeUtil.getMoment("soon", server)).toThrow(RangeError);
});

test.each([
  ["2026-01-15 10:00:40", "10:00"],
  ["2026-01-15 10:50:12", "11:00"],
  ["2026-01-31 23:50:00", "00:00"],
])("%s is rounded up to the quarter %s", (time, quarter) => {
  expect(TimeUtil.formatTime(new Date(time).getTime(), { pattern: "HH:mm", isIntegerMin: true })).toBe(quarter);
});

test.each([
  [-5, "-5 seconds"],
  [59, "59 seconds"],
  [60, "1 minutes 0 seconds"],
  [3599, "59 minutes 59 seconds"],
  [3600, "1 hour 0 minutes"],
  [90_061, "25 hour 1 minutes"],
])("%d seconds read as %s", (seconds, text) => {
  const start = "2026-01-15 10:00:00";
  const end = new Date(Date.parse(`${start}Z`) + seconds * 1000).toISOString().slice(0, 19);
  expect(TimeUtil.getShowDuration(start, end)).toBe(text);
});

test("a meeting that ends after midnight says that it is the next day", () => {
  expect(TimeUtil.formatDurationTime("2026-01-15 23:30:00", 3600)).toBe("23:30 - Next day00:30");
  const longForm = { pattern: "yyyy.MM.dd HH:mm", divider: " To " };
  expect(TimeUtil.formatDurationTime("2020-08-01 09:00:00", 5400, longForm)).toBe("2020.08.01 09:00 To 10:30");
});

test("today and yesterday follow the device's time zone", () => {
  vi.stubEnv("TZ", "Asia/Kathmandu");
  vi.setSystemTime("2026-01-15T19:00:00Z");
  expect(TimeUtil.getCurrentTime()).toBe("2026-01-16");
  const days = ["2026-01-16 00:00:01", "2026-01-15 23:59:59", "2026-01-14 12:00:00"].map(TimeUtil.getDateDay);
  expect(days).toEqual(["Today", "Yesterday", "2026/01/14"]);
});

test("only whole days between two times count", () => {
  expect(TimeUtil.getDurationBetweenTwoTime("2026-03-30", "2026-03-28 12:00:00")).toBe(1);
  expect(TimeUtil.getDurationBetweenTwoTime("2026-03-28", "2026-03-30")).toBe(-2);
});
