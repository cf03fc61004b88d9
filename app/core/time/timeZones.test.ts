import { afterEach, expect, test, vi } from "vitest";
import { KVLocaleManager } from "../texts/KVLocaleManager";
import { deviceTimeZone, timeZones } from "./timeZones";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

test.each(["en_US", "zh_CN"] as const)(
  "in %s the list names each zone as a device there does in winter",
  async (locale) => {
    KVLocaleManager.localeManager.setLocale(locale);
    vi.useFakeTimers({ toFake: ["Date"] });
    for (const { id, label, name } of await timeZones()) {
      vi.stubEnv("TZ", id);
      const shown = ["2026-01-15", "2026-07-15"].map((day) => {
        vi.setSystemTime(day);
        return deviceTimeZone();
      });
      expect(shown).toContainEqual({ id: expect.any(String), label, name });
    }
  },
);
