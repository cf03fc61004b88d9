import type { Page } from "playwright-core";

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds for which the thread itself was busy. Other programs on the machine do not count. */
  tdur?: number;
}

/** The trace contains all pages in the browser. The measured page marks itself with this text. */
const mark = "the measured page";

/** Milliseconds of the longest task during `act`. No frame can be drawn before it ends. */
export async function slowestTask(page: Page, act: () => Promise<void>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  const events: TraceEvent[] = [];
  session.on("Tracing.dataCollected", ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  const ended = new Promise((resolve) => session.on("Tracing.tracingComplete", resolve));
  await session.send("Tracing.start", { traceConfig: { includedCategories: ["toplevel", "blink.user_timing"] } });
  await page.evaluate((mark) => performance.mark(mark), mark);
  await act();
  await session.send("Tracing.end");
  await ended;
  const own = events.find(({ name }) => name === mark);
  const ofPage = events.filter(({ pid, tid }) => pid === own?.pid && tid === own.tid);
  if (ofPage.length === 0) throw new Error("The trace tells nothing of the page");
  return Math.max(...ofPage.map(({ tdur = 0 }) => tdur)) / 1000;
}
