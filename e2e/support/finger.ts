import type { Page } from "playwright-core";

/** Drags from one height to another, or sideways from one place to another. */
export async function finger(page: Page, way: "upright" | "sideways" = "upright") {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", at?: number) => {
    const touchPoints = at === undefined ? [] : [way === "upright" ? { x: 100, y: at } : { x: at, y: 300 }];
    return session.send("Input.dispatchTouchEvent", { type, touchPoints });
  };
  return async (from: number, to: number) => {
    await touch("touchStart", from);
    for (let step = 1; step <= 10; step += 1) await touch("touchMove", from + ((to - from) * step) / 10);
    await touch("touchEnd");
  };
}
