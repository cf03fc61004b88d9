import type { Page } from "playwright-core";
import { threadTime } from "./threadTime";

/**
 * Milliseconds of script in the slowest frame while a long list is scrolled, first as by a finger, then as by a flick.
 */
export async function slowestFrame(page: Page): Promise<number> {
  const scriptTime = await threadTime(page, "ScriptDuration");
  let slowest = 0;
  for (let step = 0; step < 300; step += 1) {
    const before = await scriptTime();
    await page.evaluate(async (step) => {
      const list = document.querySelector("[role=list]")?.closest("[tabindex='0']") as HTMLElement;
      list.scrollTop += step < 150 ? 60 : 900;
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    }, step);
    slowest = Math.max(slowest, (await scriptTime()) - before);
  }
  return slowest;
}
