import type { Page } from "playwright-core";

/** What is drawn on the whiteboard, to be compared. */
export const boardPicture = (page: Page) =>
  page
    .locator("canvas")
    .first()
    .evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());
