/*
 * Compares the app's way of sending a request with a direct channel call. Both functions come from
 * `window.requests` and are timed inside the page, and the medians are reported from Node.
 */
import { test } from "vitest";
import { newPerson, openBrowser } from "../e2e/support/browser";
import { startTestService } from "../e2e/support/testService";
import { middle, report } from "./measure";

test("a request sent by the app's own code, against the bare channel call with the same bytes", async () => {
  const service = await startTestService();
  const browser = await openBrowser();
  try {
    const page = await newPerson(browser, `${service.appOrigin}/e2e/pages/requests.html`);
    const times = await page.evaluate(async () => {
      const { send, call } = window.requests;
      const time = async (ask: () => Promise<unknown>) => {
        const start = performance.now();
        // Ten requests in a row, each awaited before the next, give the mean time of one round
        // trip.
        for (let made = 0; made < 10; made += 1) await ask();
        return (performance.now() - start) / 10;
      };
      const times: { ours: number; baseline: number }[] = [];
      // In short alternating turns, so that both run under the same load. The first ones are a warm-up.
      for (let turn = 0; turn < 500; turn += 1) times.push({ ours: await time(send), baseline: await time(call) });
      // Drops 100 of the 500 turns, so the medians come from the remaining 400.
      return times.slice(100);
    });
    const [ours, baseline] = [times.map(({ ours }) => ours), times.map(({ baseline }) => baseline)];
    report("Request path", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.2 });
  } finally {
    // Runs after a failure as well, so neither the browser nor the service outlives the test.
    await browser.close();
    await service.stop();
  }
});
