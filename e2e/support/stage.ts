import type { Browser } from "playwright-core";
import { afterAll, beforeAll } from "vitest";
import type { ServiceOnOwnData } from "../../service/testing/startOnOwnData";
import { openBrowser } from "./browser";
import { startTestService } from "./testService";

/** The real service and a browser, for all tests of a file. */
export function setStage(): { service: ServiceOnOwnData; browser: Browser } {
  const stage = {} as { service: ServiceOnOwnData; browser: Browser };
  beforeAll(async () => {
    [stage.service, stage.browser] = await Promise.all([startTestService(), openBrowser()]);
  });
  afterAll(async () => {
    await stage.browser?.close();
    await stage.service?.stop();
  });
  return stage;
}
