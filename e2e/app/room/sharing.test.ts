import type { Browser, BrowserContextOptions, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { boardPicture } from "../../support/boardPicture";
import { newPerson, openSharingBrowser } from "../../support/browser";
import { finger } from "../../support/finger";
import { TestMeeting } from "../../support/meeting";
import { press } from "../../support/signIn";
import { setStage } from "../../support/stage";

const stage = setStage();
const computer: BrowserContextOptions = { viewport: { width: 1280, height: 720 }, hasTouch: false, isMobile: false };
let sharers: Browser;

beforeAll(async () => {
  sharers = await openSharingBrowser("Editor");
});
afterAll(() => sharers?.close());

async function enter(
  browser: Browser,
  meeting: TestMeeting,
  nick: string,
  options: BrowserContextOptions = {},
): Promise<Page> {
  const page = await newPerson(browser, "about:blank", options);
  await enterOn(page, meeting, nick);
  await page.getByRole("article", { name: nick }).waitFor();
  return page;
}

async function enterOn(page: Page, meeting: TestMeeting, nick: string): Promise<void> {
  await page.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
  await meeting.openRoom(page, { nick, closeCamera: true });
}

/** A page on which nothing moves. */
async function openEditor(page: Page, colour: string): Promise<Page> {
  const editor = await page.context().newPage();
  await editor.setContent(`<title>Editor</title><body style="background: ${colour}">`);
  await page.bringToFront();
  return editor;
}

/** The colour of the screen that another member shares, as this member sees it. */
const sharedColour = (page: Page) =>
  page.evaluate(() => {
    const video = document.querySelector<HTMLVideoElement>("figure video");
    const pen = new OffscreenCanvas(1, 1).getContext("2d") as OffscreenCanvasRenderingContext2D;
    if (video) pen.drawImage(video, 0, 0, 1, 1);
    const [red = 0, green = 0, blue = 0] = pen.getImageData(0, 0, 1, 1).data;
    return red > green + 99 ? "red" : blue > green + 99 ? "blue" : "none";
  });

/** The host allows a member to share, or forbids it. */
async function letShare(host: Page, nick: string, button: "Enable sharing" | "Disable sharing"): Promise<void> {
  await host.getByRole("article", { name: nick }).getByRole("button", { name: "More" }).click();
  await press(host, button);
  // It closes when the service has answered.
  await host.getByRole("dialog").waitFor({ state: "detached" });
}

test("a shared page is shown to all, also to a late guest, until it is closed; then the next member shares", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(sharers, meeting, "Anna", computer);
  const ben = await enter(sharers, meeting, "Ben", computer);
  const editor = await openEditor(anna, "red");
  await press(anna, "Share Screen");
  await anna.getByText("Screen sharing").waitFor();
  // From now on she looks at the shared page, and the browser does not draw her meeting.
  await editor.bringToFront();
  await expect.poll(() => sharedColour(ben)).toBe("red");
  const carla = await enter(stage.browser, meeting, "Carla");
  await expect.poll(() => sharedColour(carla)).toBe("red");

  await editor.close();
  for (const page of [ben, carla]) await page.getByRole("figure").waitFor({ state: "detached" });
  await anna.getByText("Screen sharing").waitFor({ state: "detached" });

  await letShare(anna, "Ben", "Enable sharing");
  await openEditor(ben, "blue");
  await press(ben, "Share Screen");
  for (const page of [anna, carla]) await expect.poll(() => sharedColour(page)).toBe("blue");

  await letShare(anna, "Ben", "Disable sharing");
  await ben.getByText("No permission to share screen").waitFor();
  await carla.getByRole("figure").waitFor({ state: "detached" });
});

test("a phone leaves full screen while another member shares, so that the user can zoom", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(sharers, meeting, "Anna", computer);
  const userAgent = "Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/130.0.0.0 Mobile Safari/537.36";
  const ben = await enter(stage.browser, meeting, "Ben", { userAgent });
  const isFull = () => ben.evaluate(() => document.fullscreenElement !== null);
  const scale = () => ben.evaluate(() => window.visualViewport?.scale);
  await expect.poll(isFull).toBe(true);
  const editor = await openEditor(anna, "red");
  await press(anna, "Share Screen");
  await ben.getByRole("figure").waitFor();
  await expect.poll(isFull).toBe(false);

  const session = await ben.context().newCDPSession(ben);
  const pinch = (type: "touchStart" | "touchMove", apart: number) =>
    session.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: [300 - apart, 300 + apart].map((y, id) => ({ id, x: 187, y })),
    });
  await pinch("touchStart", 30);
  for (let apart = 35; apart <= 120; apart += 5) await pinch("touchMove", apart);
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  await expect.poll(scale).toBeGreaterThan(1.5);

  await editor.close();
  await ben.getByRole("figure").waitFor({ state: "detached" });
  await expect.poll(scale).toBe(1);
  expect(await isFull()).toBe(false);
  await ben.touchscreen.tap(187, 300);
  await expect.poll(isFull).toBe(true);
});

test("at the whiteboard a late guest mutes himself and may draw, until the owner closes it", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(stage.browser, meeting, "Anna");
  const ben = await enter(stage.browser, meeting, "Ben");
  // Members have buttons of that name, too. The bar's button is the last one.
  await anna.getByRole("button", { name: "More", exact: true }).last().click();
  await press(anna, "Whiteboard");
  for (const page of [anna, ben]) await page.getByText("1/5").waitFor();
  const carla = await newPerson(stage.browser, "about:blank");
  await enterOn(carla, meeting, "Carla");
  await carla.getByText("1/5").waitFor();

  // A tap beside the board does the same as the board's own button.
  await carla.touchscreen.tap(187, 20);
  await press(carla, "Microphone Off");
  await carla.getByRole("button", { name: "Microphone on" }).waitFor();
  await press(anna, "Controls");
  await anna.getByRole("button", { name: /^Participant/ }).click();
  await anna.getByRole("button", { name: /^Carla/ }).click();
  await press(anna, "Enable sharing");
  await press(anna, "Back");

  const blank = await boardPicture(carla);
  const draw = await finger(carla);
  await draw(300, 500);
  await carla.touchscreen.tap(187, 400);
  await carla.getByRole("button", { name: "Microphone on" }).waitFor({ state: "hidden" });
  await carla.getByRole("toolbar", { name: "Drawing tools" }).waitFor();
  expect(await boardPicture(carla)).toBe(blank);
  await draw(300, 500);
  await expect.poll(() => boardPicture(carla)).not.toBe(blank);

  await press(ben, "Stop");
  await ben.getByText("Cannot close whiteboard").waitFor();
  await press(anna, "Stop");
  for (const page of [anna, ben, carla]) await page.getByRole("article", { name: "Anna" }).waitFor();
});

test("a whiteboard outlives its owner's page: he reloads it, and when he leaves, the host has the board", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(stage.browser, meeting, "Anna");
  const ben = await newPerson(stage.browser, "about:blank");
  const seat = meeting.invite();
  const sit = async () => {
    await ben.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
    await ben.waitForFunction(() => window.room);
    const more = { nick: "Ben", closeCamera: true };
    await ben.evaluate(({ uid, token, room, more }) => window.room.enter(uid, token, room, more), { ...seat, more });
  };
  await sit();
  await letShare(anna, "Ben", "Enable sharing");
  await ben.getByRole("button", { name: "More", exact: true }).last().click();
  await press(ben, "Whiteboard");
  for (const page of [anna, ben]) await page.getByText("1/5").waitFor();
  const blank = await boardPicture(anna);
  await (await finger(ben))(300, 500);
  await expect.poll(() => boardPicture(anna)).not.toBe(blank);
  const drawn = await boardPicture(anna);
  const shown = await anna.locator("canvas").first().elementHandle();

  await sit();
  await expect.poll(() => boardPicture(ben)).toBe(drawn);
  await press(ben, "Leave meeting");
  await press(ben, "Confirm");
  await anna.getByText("The whiteboard is yours now").waitFor();
  expect(await boardPicture(anna)).toBe(drawn);
  // Her page has not changed in between.
  expect(await shown?.evaluate((canvas) => canvas.isConnected)).toBe(true);
  await press(anna, "Stop");
  await anna.getByRole("article", { name: "Anna" }).waitFor();
});

test("an iPhone that does not send its screen yet shows how to start, also after it is turned", async () => {
  const userAgent = "Mozilla/5.0 (iPhone; CPU iPhone OS 16_5 like Mac OS X) Version/16.5 Mobile/15E148 Safari/604.1";
  const anna = await newPerson(stage.browser, "about:blank", { userAgent });
  await anna.routeWebSocket(/\/ws$/, (socket) => {
    const server = socket.connectToServer();
    let streams = 0;
    socket.onMessage((frame) => {
      // The second stream is the screen. Its join never reaches the service.
      if (String(frame).includes('"ch":"media","m":"join"') && ++streams === 2) return;
      server.send(frame);
    });
  });
  await enterOn(anna, new TestMeeting(stage.service), "Anna");
  await anna.getByRole("article", { name: "Anna" }).waitFor();
  await anna.getByRole("button", { name: "More", exact: true }).last().click();
  await press(anna, "Share Screen");
  await press(anna, "Next page");
  await anna.getByRole("button", { name: "I know" }).waitFor();
  await anna.setViewportSize({ width: 812, height: 375 });
  await anna.getByRole("button", { name: "Invite" }).waitFor();
  await press(anna, "I know");
  await anna.getByText("Screen sharing").waitFor();
});
