import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { finger, takesTouch } from "../../support/finger";
import { setStage } from "../../support/stage";

const stage = setStage();
const wide: [number, number] = [640, 360];

/** A room with the members "1" (the user), "2" and so on. */
async function openGrid(count: number): Promise<Page> {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/grid.html`);
  const members = Array.from({ length: count }, (_, index) => ({
    uid: String(index + 1),
    userName: `Member ${index + 1}`,
    shape: wide,
  }));
  await page.waitForFunction(() => window.grid);
  await page.evaluate((members) => window.grid.add(members), members);
  await sees(page, ...members.slice(0, 4).map(({ uid }) => uid));
  return page;
}

async function sees(page: Page, ...uids: string[]): Promise<void> {
  await page.waitForFunction((uids) => uids.every((uid) => window.grid.isSeen(uid)), uids);
}

test("a swipe or a turn of the mouse wheel turns one page, and only visible members are received", async () => {
  const page = await openGrid(9);
  const drag = await finger(page);
  const received = () => page.evaluate(() => window.grid.received());
  expect(await received()).toEqual(["2", "3", "4"]);
  await drag(750, 150);
  await sees(page, "5", "6", "7", "8");
  await expect.poll(received).toEqual(["5", "6", "7", "8"]);
  await drag(150, 750);
  await expect.poll(received).toEqual(["2", "3", "4"]);
  await page.mouse.move(100, 300);
  // Notches with pauses between them would turn several pages.
  await Promise.all([100, 100, 100].map((notch) => page.mouse.wheel(0, notch)));
  await expect.poll(received).toEqual(["5", "6", "7", "8"]);
});

test("a swipe turns the page in a frame that the app has rotated", async () => {
  const page = await openGrid(9);
  await page.touchscreen.tap(100, 300);
  await page.getByRole("button", { name: "Turn to landscape" }).tap();
  await page.getByRole("button", { name: "Turn upright" }).waitFor();
  const drag = await finger(page, "sideways");
  await drag(100, 300);
  await sees(page, "5", "6", "7", "8");
  await drag(300, 100);
  await sees(page, "2", "3", "4");
});

test("pulling down at the upper edge does not reload the app, in full screen too", async () => {
  const page = await openGrid(2);
  const drag = await finger(page);
  const isLoadedAnew = () =>
    page.waitForRequest(/grid\.html/, { timeout: 700 }).then(
      () => true,
      () => false,
    );
  await drag(100, 700);
  expect(await isLoadedAnew()).toBe(false);
  await page.evaluate(() => addEventListener("click", () => document.documentElement.requestFullscreen()));
  await page.touchscreen.tap(100, 300);
  await page.waitForFunction(() => document.fullscreenElement);
  await drag(100, 700);
  expect(await isLoadedAnew()).toBe(false);
});

test("no video flickers when it fills the screen, is rotated, or when others join and leave", async () => {
  const page = await openGrid(2);
  const blinks = await page.evaluateHandle(() => ["1", "2"].map((uid) => window.grid.countBlinks(uid)));
  const fullScreen = (uid?: string) => page.evaluate((uid) => window.grid.dataModel.video.setFullScreenId(uid), uid);
  const places = () =>
    page.locator("video").evaluateAll((videos) => JSON.stringify(videos.map((video) => video.getBoundingClientRect())));
  const move = async (act: () => Promise<unknown>) => {
    const before = await places();
    await act();
    await expect.poll(places).not.toBe(before);
    // Flickers are counted from the next frame on.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
  };

  await move(() => page.evaluate(() => window.grid.add([{ uid: "3", userName: "Member 3" }])));
  await move(() => page.setViewportSize({ width: 812, height: 375 }));
  await move(() => page.evaluate(() => window.grid.dataModel.members.remove("3")));
  await move(() => page.setViewportSize({ width: 375, height: 812 }));
  expect(await blinks.evaluate((counters) => counters.map((count) => count()))).toEqual([0, 0]);

  const other = await page.evaluateHandle(() => window.grid.countBlinks("2"));
  await move(() => fullScreen("2"));
  await move(() => fullScreen());
  expect(await other.evaluate((count) => count())).toBe(0);
});

test("a member fills the screen, upright and sideways, until a tap or a new page ends it", async () => {
  const page = await openGrid(6);
  // Behind an open sheet the cell has no role.
  const cell = page.locator("article[aria-label='Member 3']");
  const expectSize = (width: number, height: number) =>
    expect.poll(() => cell.boundingBox()).toMatchObject({ width, height });
  await cell.getByRole("button", { name: "More" }).tap();
  await page.getByRole("button", { name: "Full screen", exact: true }).tap();
  await expectSize(375, 812);
  await page.getByRole("button", { name: "Exit full screen mode" }).tap();
  await expectSize(183, 402);
  await page.getByRole("button", { name: "Full screen", exact: true }).tap();
  // An immediate tap would count as the second half of a double tap.
  await page.waitForTimeout(400);
  await page.touchscreen.tap(100, 100);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await page.setViewportSize({ width: 812, height: 375 });
  await expectSize(812, 375);
  await (await finger(page))(350, 50);
  await sees(page, "5", "6");
  await expectSize(402, 183);

  await page.evaluate(() => window.grid.dataModel.video.setFullScreenId("2"));
  await sees(page, "2");
});

test("a tap shows the bars once, and a swipe does not", async () => {
  const page = await openGrid(5);
  const areShown = () => page.evaluate(() => window.grid.dataModel.isHoverShowing);
  await page.touchscreen.tap(100, 300);
  expect(await areShown()).toBe(true);
  await (await finger(page))(750, 150);
  await sees(page, "5");
  expect(await areShown()).toBe(true);
  await page.getByRole("article", { name: "Member 5" }).getByRole("button", { name: "More" }).tap();
  await page.getByRole("dialog").waitFor();
  // An immediate tap would count as the second half of a double tap.
  await page.waitForTimeout(400);
  await page.touchscreen.tap(100, 100);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(await areShown()).toBe(true);
  await takesTouch(page);
  await page.touchscreen.tap(300, 300);
  expect(await areShown()).toBe(false);
});
