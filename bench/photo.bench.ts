/*
 * Compares dragging a large photo in the app's avatar frame with dragging a plain image of the
 * same size. The test signs in, picks a generated photo through the file chooser and then
 * alternates: `slowestMove` first moves the app's photo, then a bare copy that `showBare` lays
 * over it. The touches are the same in both cases, so whatever lies on top at that point receives
 * them.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { press, signIn } from "../e2e/support/signIn";
import { setStage } from "../e2e/support/stage";
import { middle, report } from "./measure";
import { threadTime } from "./support/threadTime";

const stage = setStage();

/** A photo of the size that phones take. */
async function photoOf12Megapixels(page: Page): Promise<Buffer> {
  const address = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 4000, height: 3000 });
    const context = canvas.getContext("2d") as CanvasRenderingContext2D;
    // 400 stripes of 10 px fill the width of 4000 px, and 4000 by 3000 makes 12 million pixels.
    for (let stripe = 0; stripe < 400; stripe += 1) {
      context.fillStyle = `hsl(${stripe * 37} 70% 50%)`;
      context.fillRect(stripe * 10, 0, 10, 3000);
    }
    return canvas.toDataURL("image/jpeg");
  });
  // What follows the comma of a data URL is the base64 content.
  return Buffer.from(address.slice(address.indexOf(",") + 1), "base64");
}

/** Milliseconds of work in the slowest of 100 frames, while a finger moves the element in the middle of the page. */
async function slowestMove(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: { x: number; y: number }[]) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });
  const workTime = await threadTime(page, "TaskDuration");
  await touch("touchStart", { x: 180, y: 400 });
  let slowest = 0;
  for (let step = 0; step < 100; step += 1) {
    const before = await workTime();
    // The finger swings between x = 120 and x = 240. A full swing takes about 50 steps, so 100
    // steps make about two.
    await touch("touchMove", { x: 180 + 60 * Math.sin(step / 8), y: 400 });
    // The timeout is set inside the frame's callback and fires after it, so the work of that frame
    // falls into this step and not into the next.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))));
    slowest = Math.max(slowest, (await workTime()) - before);
  }
  await touch("touchEnd");
  return slowest;
}

test("moving a photo of 12 megapixels in its frame, the slowest of 100 frames against a bare img", async () => {
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  await signIn(page, stage.service, "13800000001", "Anna");
  await press(page, "Me");
  await press(page, "Anna");
  // The wait begins before the taps, as the chooser could otherwise open unnoticed. It is awaited
  // only when the photo is ready.
  const asked = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Avatar" }).click();
  await press(page, "Select from album");
  const buffer = await photoOf12Megapixels(page);
  await (await asked).setFiles({ name: "photo.jpg", mimeType: "image/jpeg", buffer });
  const photo = page.getByRole("application").locator("img");
  await photo.waitFor();
  /** Shows the same photo over the page, or removes it. */
  const showBare = (isShown: boolean) =>
    photo.evaluate((photo: HTMLImageElement, isShown) => {
      if (!isShown) return document.getElementById("bare")?.remove();
      const bare = Object.assign(new Image(), { id: "bare", src: photo.src });
      // `touch-action: none` keeps the browser from taking the movement for scrolling, which would
      // end the pointer events.
      bare.style.cssText = `position: fixed; z-index: 9; top: 200px; left: 0; max-width: none; touch-action: none;
        width: ${photo.clientWidth}px; height: ${photo.clientHeight}px; will-change: transform`;
      bare.onpointermove = ({ clientX }) => {
        // The finger starts at x = 180, so subtracting it makes the image follow from its original
        // place.
        bare.style.transform = `translate(${clientX - 180}px)`;
      };
      document.body.append(bare);
      // The returned promise is awaited by `evaluate`, so the image is decoded before the first
      // measured move.
      return bare.decode();
    }, isShown);

  const [ours, baseline]: [number[], number[]] = [[], []];
  for (let round = 0; round < 9; round += 1) {
    ours.push(await slowestMove(page));
    await showBare(true);
    baseline.push(await slowestMove(page));
    // The copy must go before the next round, or it would catch the touches meant for the app's
    // photo.
    await showBare(false);
  }
  report("Moving a large photo", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.5 });
});
