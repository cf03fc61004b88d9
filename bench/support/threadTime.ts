import type { Page } from "playwright-core";

/**
 * Returns a function that reads how many milliseconds the page's own thread has worked so far, on everything or only in
 * scripts. Other programs on the machine do not count.
 */
export async function threadTime(page: Page, work: "TaskDuration" | "ScriptDuration"): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  return async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    return (metrics.find(({ name }) => name === work)?.value ?? 0) * 1000;
  };
}
