import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { finger } from "../../support/finger";
import { setStage } from "../../support/stage";

const stage = setStage();

const open = (facts: string, options = {}): Promise<Page> =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=${facts}`, options);

/** The visible rows, each with the position of its upper edge. */
const inSight = (page: Page): Promise<string[]> =>
  page.getByRole("listitem").evaluateAll((rows) =>
    rows.flatMap((row) => {
      const { top, bottom } = row.getBoundingClientRect();
      return bottom > 1 && top < innerHeight - 1 ? [`${row.textContent} at ${Math.round(top)}`] : [];
    }),
  );
const topmost = async (page: Page) => (await inSight(page))[0];
const lowest = async (page: Page) => (await inSight(page)).at(-1)?.replace(/ at .*/, "");

test("a long list opens at a row, which does not move while rows are added and removed above", async () => {
  const page = await open("longList&start=300");
  const row = (place: number) => page.getByRole("listitem").and(page.locator(`[aria-posinset="${place}"]`));
  await row(301).filter({ hasText: "Row 300" }).waitFor();
  expect(await topmost(page)).toBe("Row 300 at 0");

  await page.evaluate(() => {
    const { change, row } = window.listOnTrial;
    change((rows) => [row(9001), row(9002), row(9003), ...rows]);
  });
  await row(304).filter({ hasText: "Row 300" }).waitFor();
  expect(await topmost(page)).toBe("Row 300 at 0");

  await page.evaluate(() => window.listOnTrial.change((rows) => rows.filter(({ id }) => id < 9000 && id % 7 !== 1)));
  await row(258).filter({ hasText: "Row 300" }).waitFor();
  expect(await topmost(page)).toBe("Row 300 at 0");
});

test("a list follows its end while rows are added and a keyboard opens, until the user scrolls back", async () => {
  const page = await open("longList&count=200&start=199&followsEnd");
  const add = (id: number) =>
    page.evaluate((id) => window.listOnTrial.change((rows) => [...rows, window.listOnTrial.row(id)]), id);
  await expect.poll(() => lowest(page)).toBe("Row 199");
  await add(201);
  await expect.poll(() => lowest(page)).toBe("Row 201");
  await page.setViewportSize({ width: 375, height: 500 });
  await expect.poll(() => lowest(page)).toBe("Row 201");

  await page.locator("[tabindex='0']", { has: page.getByRole("list") }).evaluate((list) => {
    // As by hand: the list may still be moving to its end, and only a user's event stops it.
    list.dispatchEvent(new WheelEvent("wheel"));
    list.scrollBy(0, -300);
  });
  await expect.poll(() => lowest(page)).not.toBe("Row 201");
  const before = await inSight(page);
  await add(202);
  await page.locator('[aria-setsize="202"]').first().waitFor();
  expect(await inSight(page)).toEqual(before);
});

test("a list that follows its end opens at its first row, even if it is slightly higher than the screen", async () => {
  const page = await open("longList&count=7&followsEnd", { viewport: { width: 375, height: 400 } });
  await page.getByRole("listitem").first().waitFor();
  await page.waitForTimeout(300);
  expect(await topmost(page)).toBe("Row 0 at 0");
});

test("a titled page and its rows follow the stores that they are drawn from", async () => {
  const page = await open("titled&alone&count=3");
  await page.getByRole("list", { name: "Rows" }).waitFor();
  await page.evaluate(() => window.renameRows("Line"));
  const texts = page.getByRole("list", { name: "Lines" }).getByRole("listitem");
  await expect.poll(() => texts.allTextContents()).toEqual(["Line 0", "Line 1", "Line 2"]);
});

test("earlier lines that are loaded by a key stay above the visible ones", async () => {
  const page = await open("chat");
  await page.getByRole("list", { name: "Chat" }).waitFor();
  const scroller = page.locator("[tabindex='0']", { has: page.getByRole("list") });
  await scroller.press("Home");
  // While the list still moves, the next key would only take it to its start.
  await expect.poll(() => scroller.evaluate(({ scrollTop }) => scrollTop)).toBe(0);
  await expect.poll(() => topmost(page)).toMatch(/^Line 80\. .* at 0$/);
  await scroller.press("PageUp");
  await page.locator('[aria-setsize="50"]').first().waitFor();
  await expect.poll(() => topmost(page)).toMatch(/^Line 80\. .* at 0$/);
});

test("after a failure a list loads again only on request", async () => {
  const page = await open("lists&failures=2");
  const scroller = page.locator("[tabindex='0']", { has: page.getByRole("list") });
  const scrollTo = (top: number) => scroller.evaluate((list, top) => list.scrollTo({ top }), top);
  const failure = page.getByRole("button", { name: "Load failed" });
  const loading = page.getByText("Loading...");
  await page.getByText("Row 0", { exact: true }).waitFor();
  await scrollTo(100_000);
  await failure.waitFor();
  for (let round = 0; round < 5; round += 1) {
    await scrollTo(round % 2 === 0 ? 500 : 100_000);
    await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 50)));
    expect(await loading.count()).toBe(0);
  }
  await scrollTo(100_000);
  const drag = await finger(page);
  // This load fails, too, so only the next one brings rows.
  await drag(700, 300);
  await failure.click();
  await page.getByText("Row 41", { exact: true }).waitFor();
});

const computer = { hasTouch: false, isMobile: false };
test.each([
  ["an iPhone", "&host.platform=ios", {}, '"a" "b\\nc"'],
  ["a computer", "", computer, '"a" "b\\nc"'],
  ["another phone", "", {}, '"a\\nb\\nc\\n"'],
])("Enter in a growing field on %s", async (_, facts, device, sent) => {
  const page = await open(`forms${facts}`, device);
  const message = page.getByRole("textbox", { name: "Message" });
  await message.pressSequentially("a");
  await message.press("Enter");
  await message.pressSequentially("b");
  await message.press("Shift+Enter");
  await message.pressSequentially("c");
  await message.press("Enter");
  if (_ === "another phone") await page.getByRole("button", { name: "Send" }).tap();
  expect(await page.getByLabel("Sent").textContent()).toBe(sent);
  expect(await message.evaluate((field) => field === document.activeElement)).toBe(true);
});
