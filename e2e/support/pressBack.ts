import type { Page } from "playwright-core";

/** Presses the back key. The app goes forward again at once, and decides what happens. */
export function pressBack(page: Page): Promise<void> {
  return page.evaluate(() => {
    const isForward = new Promise<void>((resolve) =>
      addEventListener("popstate", () => history.state?.backKey === "top" && resolve()),
    );
    history.back();
    return isForward;
  });
}
