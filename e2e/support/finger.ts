import type { Page } from "playwright-core";

/** Waits until the whole page accepts touches. It ignores them just after something on it has closed. */
export function takesTouch(page: Page): Promise<void> {
  return page.locator("html:not(:has([data-resting]))").waitFor({ state: "attached" });
}

/** Drags vertically, or sideways from one position to another. `across` is the position on the other axis. */
export async function finger(
  page: Page,
  way: "upright" | "sideways" = "upright",
  across = way === "upright" ? 100 : 300,
) {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", at?: number) => {
    const touchPoints = at === undefined ? [] : [way === "upright" ? { x: across, y: at } : { x: at, y: across }];
    return session.send("Input.dispatchTouchEvent", { type, touchPoints });
  };
  return async (from: number, to: number) => {
    await takesTouch(page);
    await touch("touchStart", from);
    for (let step = 1; step <= 10; step += 1) await touch("touchMove", from + ((to - from) * step) / 10);
    // A finger that rests before it lifts gives the page no momentum: on a busy machine it could turn two pages.
    await page.waitForTimeout(50);
    await touch("touchEnd");
  };
}
