import { Temporal } from "temporal-polyfill";
import { afterEach, expect, test, vi } from "vitest";
import { KVLocaleManager } from "../texts/KVLocaleManager";
import { timeZonesAt } from "./timeZones";

const [january, july] = ["2027-01-15T00:00:00Z", "2027-07-15T00:00:00Z"].map((time) => Temporal.Instant.from(time));

/** The rows with this offset. */
function rowsAt(moment: Temporal.Instant | undefined, offset: string): string[] {
  const zones = timeZonesAt(moment as Temporal.Instant);
  return zones.filter(({ label }) => label === `(UTC${offset})`).map(({ id, name }) => `${id} ${name}`);
}

afterEach(() => vi.unstubAllEnvs());

test.each([
  ["en_US", "Europe/Berlin Central European Summer Time"],
  ["zh_CN", "Europe/Berlin 中欧夏令时间"],
] as const)("in %s, zones have the offset and the name of the season", (locale, berlin) => {
  KVLocaleManager.localeManager.setLocale(locale);
  expect(rowsAt(july, "+02:00")).toContain(berlin);
  expect(rowsAt(january, "+02:00")).not.toContain(berlin);
});

test("places without summer time have rows of their own while their neighbours have it", () => {
  KVLocaleManager.localeManager.setLocale("en_US");
  vi.stubEnv("TZ", "Asia/Shanghai");
  expect(rowsAt(january, "+10:00")).toContain("Australia/Brisbane Australian Eastern Standard Time");
  expect(rowsAt(july, "-07:00")).toContain("America/Phoenix Mountain Standard Time");
  expect(rowsAt(july, "-06:00")).toContain("America/Mexico_City Central Standard Time");
  expect(rowsAt(july, "-00:00")).toContain("Africa/Abidjan Greenwich Mean Time");
});

test("the device's own zone is always in the list, and replaces one that looks the same", () => {
  KVLocaleManager.localeManager.setLocale("en_US");
  vi.stubEnv("TZ", "America/Phoenix");
  expect(rowsAt(january, "-07:00")[0]).toBe("America/Phoenix Mountain Standard Time");
  expect(rowsAt(january, "-07:00").join()).not.toContain("America/Denver");
  expect(rowsAt(july, "-06:00")).toContain("America/Denver Mountain Daylight Time");
  // Browsers still use some old names.
  vi.stubEnv("TZ", "Asia/Calcutta");
  expect(rowsAt(january, "+05:30")).toEqual(["Asia/Calcutta India Standard Time"]);
});
