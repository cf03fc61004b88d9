import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { inject, TestRunner } from "vitest";
import { throwLater } from "../../app/platform/throwLater";
import { patience } from "./patience";

/** A moving test picture as camera, a beep every second as microphone, and no permission prompts. */
const fakeDevices = ["--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"];
const quiet = ["--disable-background-networking", "--disable-component-update", "--disable-sync", "--disable-quic"];
/** On phones, pulling a page down at its top reloads it. */
const pulls = "--pull-to-refresh=1";

export function openBrowser(...flags: string[]): Promise<Browser> {
  return launch([...fakeDevices, pulls, ...flags]);
}

/** Its users can share the tab with this title. They have no devices: fake devices would make screens fake, too. */
export function openSharingBrowser(title: string): Promise<Browser> {
  return launch([`--auto-select-tab-capture-source-by-title=${title}`]);
}

function launch(flags: readonly string[]): Promise<Browser> {
  const browser = inject("chromium");
  return chromium.launch({ ...browser, args: [...quiet, ...flags] }).catch((cause) => {
    if ("executablePath" in browser) throw cause;
    throw new Error("This test needs Chromium or Chrome: install it, or name its file in CHROMIUM.", { cause });
  });
}

/** An upright phone. */
const phone: BrowserContextOptions = {
  viewport: { width: 375, height: 812 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: "en-US",
  // Without animations, so that each tap hits its target.
  reducedMotion: "reduce",
};

/**
 * From now on no time passes between two taps, however slow the machine is. The clock stops at `later` milliseconds
 * from now.
 */
export function stopTapClock(page: Page, later = 0): Promise<void> {
  return page.evaluate((later) => {
    const now = performance.now() + later;
    performance.now = () => now;
  }, later);
}

/** Waits until the disk has everything that the page has written: an immediate reload could be faster. */
export async function untilStored(page: Page): Promise<void> {
  // Browsers read only after all earlier writes.
  await page.context().storageState({ indexedDB: true });
}

/**
 * Opens the address as a new user with a separate browser context, which closes after the test. An uncaught error on the
 * page fails the test run.
 */
export async function newPerson(browser: Browser, address: string, options: BrowserContextOptions = {}): Promise<Page> {
  const context = await browser.newContext({ ...phone, ...options });
  // Members of an earlier test would continue to send video. Before the first test, people come for all tests.
  TestRunner.getCurrentTest()?.context.onTestFinished(() => context.close());
  // Shorter than the test's own timeout, which would not say what was missing.
  context.setDefaultTimeout(patience);
  const page = await context.newPage();
  page.on("pageerror", throwLater);
  await page.goto(address);
  return page;
}
