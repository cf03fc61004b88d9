import type { Browser, BrowserContextOptions, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { newPerson, openSharingBrowser } from "../support/browser";
import { TestMeeting } from "../support/meeting";
import { press } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();
const computer: BrowserContextOptions = { viewport: { width: 1280, height: 720 }, hasTouch: false, isMobile: false };
let sharers: Browser;

beforeAll(async () => {
  sharers = await openSharingBrowser("Editor");
});
afterAll(() => sharers?.close());

async function enter(browser: Browser, meeting: TestMeeting, nick: string, options: BrowserContextOptions = {}) {
  const page = await newPerson(browser, `${stage.service.appOrigin}/e2e/pages/room.html`, options);
  await page.waitForFunction(() => window.room);
  const { uid, token, room } = meeting.invite();
  const more = { nick, closeCamera: true };
  await page.evaluate((seat) => window.room.enter(seat.uid, seat.token, seat.room, seat.more), {
    uid,
    token,
    room,
    more,
  });
  await page.getByRole("article", { name: nick }).waitFor();
  return { page, uid };
}

/** A page on which nothing moves. */
async function openEditor({ page }: { page: Page }, colour: string): Promise<Page> {
  const editor = await page.context().newPage();
  await editor.setContent(`<title>Editor</title><body style="background: ${colour}">`);
  await page.bringToFront();
  return editor;
}

/** The colour of what somebody else shares, as this person sees it. */
const sharedColour = (page: Page) =>
  page.evaluate(() => {
    const video = document.querySelector<HTMLVideoElement>("figure video");
    const pen = new OffscreenCanvas(1, 1).getContext("2d") as OffscreenCanvasRenderingContext2D;
    if (video) pen.drawImage(video, 0, 0, 1, 1);
    const [red = 0, green = 0, blue = 0] = pen.getImageData(0, 0, 1, 1).data;
    return red > green + 99 ? "red" : blue > green + 99 ? "blue" : "none";
  });

test("a shared page is read by all, also by a late guest, until it is closed; then the next one shares", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(sharers, meeting, "Anna", computer);
  const ben = await enter(sharers, meeting, "Ben", computer);
  const editor = await openEditor(anna, "red");
  await press(anna.page, "Share Screen");
  await anna.page.getByText("Screen sharing").waitFor();
  // From now on she looks at what she shows, and her meeting draws nothing.
  await editor.bringToFront();
  await expect.poll(() => sharedColour(ben.page)).toBe("red");
  const carla = await enter(stage.browser, meeting, "Carla");
  await expect.poll(() => sharedColour(carla.page)).toBe("red");

  await editor.close();
  for (const { page } of [ben, carla]) await page.getByRole("figure").waitFor({ state: "detached" });
  await anna.page.getByText("Screen sharing").waitFor({ state: "detached" });

  await expect.poll(() => anna.page.evaluate((uid) => window.room.letShare(uid, 4), ben.uid)).toBe(0);
  await openEditor(ben, "blue");
  await press(ben.page, "Share Screen");
  for (const { page } of [anna, carla]) await expect.poll(() => sharedColour(page)).toBe("blue");

  await anna.page.evaluate((uid) => window.room.letShare(uid, 0), ben.uid);
  await ben.page.getByText("No permission to share screen").waitFor();
  await carla.page.getByRole("figure").waitFor({ state: "detached" });
}, 180_000);
