import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { setStage } from "../../support/stage";

const stage = setStage();

const open = (page: string): Promise<Page> =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=${page}`, {
    viewport: { width: 320, height: 568 },
  });

test.each(["rows", "room"])("even the longest name stays within its row or box on the page %s", async (name) => {
  const page = await open(name);
  await page.locator("#app button").first().waitFor();
  const outside = await page.evaluate(() => {
    const isOutside = (element: Element) => {
      const { left, right, width } = element.getBoundingClientRect();
      return width > 0 && (left < 0 || right > innerWidth);
    };
    return [...document.querySelectorAll("#app *")].filter(isOutside).map((element) => element.outerHTML.slice(0, 80));
  });
  expect(outside).toEqual([]);
});

test("a tap on a row's button does not tap the row, and a tap beside it does", async () => {
  const page = await open("rows");
  const camera = page.getByRole("button", { name: "Camera Ada" });
  const toast = page.getByRole("status");
  await camera.tap();
  await toast.filter({ hasText: /^Camera$/ }).waitFor();
  const { x = 0, y = 0, height = 0 } = (await camera.boundingBox()) ?? {};
  await page.touchscreen.tap(x + 15, y + height + 13);
  await toast.filter({ hasText: /^Ada$/ }).waitFor();
});

test("work under a cover starts once, by finger or keyboard, and then restores the focus", async () => {
  const page = await open("foot");
  const begin = page.getByRole("button", { name: "Add", exact: true });
  await begin.dblclick();
  await page.keyboard.press("Enter");
  const spinner = page.getByRole("img", { name: "Loading" });
  await spinner.waitFor();
  await spinner.waitFor({ state: "detached" });
  expect(await begin.evaluate((button) => button === document.activeElement)).toBe(true);
  expect(await page.getByRole("button", { name: "Confirm (1)" }).count()).toBe(1);
});
