import { afterEach, expect, test, vi } from "vitest";
import { KVLocaleManager } from "../texts/KVLocaleManager";
import { TimeUtil } from "./TimeUtil";
import { timeZones } from "./timeZones";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

test("the list contains the current offset of every device", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  const labels = (await timeZones()).map(({ label }) => label);
  for (const day of ["2026-01-15", "2026-07-15"]) {
    vi.setSystemTime(day);
    for (const zone of Intl.supportedValuesOf("timeZone")) {
      vi.stubEnv("TZ", zone);
      expect(labels, `${zone} on ${day}`).toContain(TimeUtil.getCurrentZone());
    }
  }
});

test.each([
  ["zh_CN", "中国标准时间"],
  ["en_US", "China Standard Time"],
] as const)("in %s the server's zone comes first among those with its offset: %s", async (locale, name) => {
  KVLocaleManager.localeManager.setLocale(locale);
  expect((await timeZones()).find(({ label }) => label === "(UTC+08:00)")?.name).toBe(name);
});
