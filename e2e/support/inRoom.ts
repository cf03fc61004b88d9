import type { Page } from "playwright-core";
import { expect } from "vitest";

const cell = (page: Page, name: string) => page.getByRole("article", { name, exact: true });

/** Waits until the member's video moves in his cell. */
export async function sees(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) await expect.poll(() => moves(page, name), { message: name }).toBe(true);
}

/** Waits until the member is heard. */
export async function hears(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) await cell(page, name).locator("[data-speaks]").waitFor();
}

/** Waits until the member is shown without video. */
export async function seesOnlyName(page: Page, name: string): Promise<void> {
  await cell(page, name).locator("strong", { hasText: name }).waitFor();
  // A last frame may still come.
  await expect.poll(() => moves(page, name), { message: name }).toBe(false);
}

/** Waits until the member has left. The seat of a closed page is kept for up to ten seconds. */
export function misses(page: Page, name: string): Promise<void> {
  return cell(page, name).waitFor({ state: "detached" });
}

/** Whether the video below the cell gets a new frame within a second. */
function moves(page: Page, name: string): Promise<boolean> {
  return cell(page, name).evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    const [centerX, centerY] = [x + width / 2, y + height / 2];
    const video = [...document.querySelectorAll("video")].find((video) => {
      const { left, right, top, bottom } = video.getBoundingClientRect();
      const covers = left < centerX && right > centerX && top < centerY && bottom > centerY;
      return covers && getComputedStyle(video).visibility === "visible";
    });
    return new Promise<boolean>((resolve) => {
      video?.requestVideoFrameCallback(() => resolve(true));
      setTimeout(() => resolve(false), 1000);
    });
  });
}
