import type { BrowserContext, Page } from "playwright-core";
import { press } from "../../e2e/support/signIn";

/** Records when the page first shows a video, in milliseconds since it was opened. */
export function watchForPicture(page: Page): Promise<void> {
  return page.evaluate(() => {
    window.firstPicture = new Promise((resolve) => {
      const look = () => {
        const videos = [...document.querySelectorAll("video")];
        const isSeen = videos.some((video) => video.getVideoPlaybackQuality().totalVideoFrames > 0);
        if (isSeen) resolve(performance.now());
        else setTimeout(look, 2);
      };
      look();
    });
  });
}

/**
 * Joins a meeting by its number, on the first tab. Returns the milliseconds from the tap on "Join" to the first video.
 * In a new browser tab: one that was in a meeting returns to it.
 */
export async function joinWithApp(
  context: BrowserContext,
  origin: string,
  number: string,
  beforeItJoins?: (page: Page) => Promise<unknown>,
): Promise<number> {
  const page = await context.newPage();
  await page.goto(origin);
  await beforeItJoins?.(page);
  await press(page, "Join Meeting");
  await page.getByRole("textbox", { name: "Meeting ID" }).fill(number);
  // People need longer to type the number. Meanwhile the app signs in, and fetches the room's code.
  await page.waitForTimeout(1500);
  await watchForPicture(page);
  const time = await page.getByRole("button", { name: "Join", exact: true }).evaluate(async (button: HTMLElement) => {
    const start = performance.now();
    button.click();
    return (await window.firstPicture) - start;
  });
  await page.close();
  return time;
}

declare global {
  interface Window {
    firstPicture: Promise<number>;
  }
}
