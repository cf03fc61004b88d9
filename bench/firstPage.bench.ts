/*
 * Measures how long the app's first page takes from the start of navigation to the answer to a tap
 * on "Log In", and how much script it loads. `best` prepares one slowed-down browser page and
 * sends it through `openAndTap` several times. The test does this for a minimal page and for the
 * app, then compares the app with the minimal page and with fixed limits.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { press } from "../e2e/support/signIn";
import { setStage } from "../e2e/support/stage";
import { report } from "./measure";

const stage = setStage();
const rounds = 7;

/** Opens a page, and taps "Log In" as soon as a user could. */
async function openAndTap(page: Page, address: string) {
  // Waiting for the commit alone lets the search for the button start while the page is still
  // loading.
  await page.goto(address, { waitUntil: "commit" });
  return page.evaluate(async () => {
    // Looks at once and then again before every frame until something is found. It has no limit of
    // its own, so a missing element ends in the test's timeout.
    const there = async <Found>(find: () => Found | null | undefined) => {
      for (;;) {
        const found = find();
        if (found) return found;
        await new Promise(requestAnimationFrame);
      }
    };
    const button = await there(() =>
      [...document.querySelectorAll("button")].find(({ textContent }) => textContent === "Log In"),
    );
    const scripts = performance.getEntriesByType("resource").filter(({ name }) => name.endsWith(".js"));
    // `encodedBodySize` is the size of the body as transferred, before decompression and without
    // headers.
    const bytes = scripts.reduce((sum, entry) => sum + (entry as PerformanceResourceTiming).encodedBodySize, 0);
    button.click();
    await there(() => document.querySelector('[placeholder="Enter phone number"]'));
    // `performance.now()` counts from the start of this page's navigation, so the figure includes
    // loading as well as the tap.
    return { milliseconds: performance.now(), kilobytes: bytes / 1024 };
  });
}

/** The fastest of several openings, each with an empty cache: other programs can only slow them down. */
async function best(address: string) {
  // "Agree" is tapped before any opening is timed, at full speed and with the cache still on.
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  await press(page, "Agree");
  const browser = await page.context().newCDPSession(page);
  await browser.send("Network.setCacheDisabled", { cacheDisabled: true });
  await browser.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  const openings = [];
  for (let round = 0; round < rounds; round += 1) openings.push(await openAndTap(page, address));
  await page.context().close();
  return {
    milliseconds: Math.min(...openings.map(({ milliseconds }) => milliseconds)),
    kilobytes: Math.min(...openings.map(({ kilobytes }) => kilobytes)),
  };
}

test("the first page, on a device that is four times slower", async () => {
  const smallest = await best(`${stage.service.appOrigin}/e2e/pages/smallest.html`);
  const { milliseconds, kilobytes } = await best(stage.service.appOrigin);
  const compare = (name: string, ours: number, unit: string, baseline: number, aim?: number) =>
    report(name, { ours, baseline, unit, ...(aim && { aim }) });
  compare("A tap on the first page is answered, against the smallest page", milliseconds, "ms", smallest.milliseconds);
  // With a baseline of 1500 and an aim of 1, 1200 ms gives a ratio of 0.80 and passes, while 1650
  // ms gives 1.10 and is marked as missed.
  compare("The same against what people wait for", milliseconds, "ms", 1500, 1);
  compare("Script of the first page, against the smallest page", kilobytes, "KB", smallest.kilobytes);
  compare("The same against its budget", kilobytes, "KB", 170, 1);
});
