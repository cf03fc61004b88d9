import type { Browser } from "playwright-core";
import { afterAll, beforeAll } from "vitest";
import { openBrowser } from "./browser";
import { startTestService, type TestService } from "./testService";

/** The real service and a browser, for all tests of a file. */
export function setStage(): { service: TestService; browser: Browser } {
  const stage = {} as { service: TestService; browser: Browser };
  beforeAll(async () => {
    [stage.service, stage.browser] = await Promise.all([startTestService(), openBrowser()]);
  });
  afterAll(async () => {
    await stage.browser?.close();
    await stage.service?.stop();
  });
  return stage;
}
