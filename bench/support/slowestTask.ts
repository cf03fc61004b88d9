import type { Page } from "playwright-core";

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds that the thread itself was busy. Other programs on the machine do not count. */
  tdur?: number;
  args: { name?: string };
}

/** Milliseconds of the longest task that kept the page busy meanwhile. No frame can be drawn before it has ended. */
export async function slowestTask(page: Page, act: () => Promise<void>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  const events: TraceEvent[] = [];
  session.on("Tracing.dataCollected", ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  const ended = new Promise((resolve) => session.on("Tracing.tracingComplete", resolve));
  await session.send("Tracing.start", { traceConfig: { includedCategories: ["toplevel"] } });
  await act();
  await session.send("Tracing.end");
  await ended;
  const threads = events.filter(({ name, args }) => name === "thread_name" && args.name === "CrRendererMain");
  const ofPage = events.filter(({ pid, tid }) => threads.some((thread) => thread.pid === pid && thread.tid === tid));
  return Math.max(...ofPage.map(({ tdur = 0 }) => tdur)) / 1000;
}
