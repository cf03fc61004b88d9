import type { Browser } from "playwright-core";
import { afterAll, beforeAll } from "vitest";
import { defaultTimes, type Times } from "../../service/ground/times";
import type { ServiceOnOwnData } from "../../service/testing/startOnOwnData";
import { openBrowser } from "./browser";
import { timeLimits } from "./patience";
import { startTestService } from "./testService";

/** Nobody loses his seat while a slow machine opens the pages of others. */
const testTimes = { ...defaultTimes, seatAfterLoss: timeLimits.testTimeout / 1000 };

interface Wishes {
  /** Times that differ from those. */
  times?: Partial<Times>;
  /** Only the beauty filter needs WebGL. Without a graphics card it takes more processor time than everything else. */
  webgl?: boolean;
  hasMediaServer?: boolean;
}

/** The real service and a browser, for all tests of a file. */
export function setStage({ times, webgl = false, hasMediaServer }: Wishes = {}): {
  service: ServiceOnOwnData;
  browser: Browser;
} {
  const stage = {} as { service: ServiceOnOwnData; browser: Browser };
  beforeAll(async () => {
    [stage.service, stage.browser] = await Promise.all([
      startTestService({ times: { ...testTimes, ...times } }, hasMediaServer),
      openBrowser(...(webgl ? [] : ["--disable-3d-apis"])),
    ]);
  });
  afterAll(async () => {
    await stage.browser?.close();
    await stage.service?.stop();
  });
  return stage;
}
