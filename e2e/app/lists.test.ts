import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../support/browser";
import { setStage } from "../support/stage";

const stage = setStage();

const open = (facts: string): Promise<Page> =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=${facts}`);

/** The topmost row in sight, with its place; "" as long as none is to be seen. */
const firstInSight = (page: Page): Promise<string> => page.evaluate(() => window.firstInSight());

async function openLongList(facts: string): Promise<Page> {
  const page = await open(`longList&${facts}`);
  await page.evaluate(() => {
    window.firstInSight = () => {
      const rows = [...document.querySelectorAll("[role=listitem]")].filter((row) =>
        row.checkVisibility({ visibilityProperty: true }),
      );
      const first = rows.find((row) => row.getBoundingClientRect().bottom > 0.5);
      return first ? `${first.textContent} at ${Math.round(first.getBoundingClientRect().top)}` : "";
    };
  });
  await expect.poll(() => firstInSight(page)).not.toBe("");
  return page;
}

declare global {
  interface Window {
    firstInSight: () => string;
  }
}

test("rows that come and go above leave what is in sight where it is", async () => {
  const page = await openLongList("start=300");
  expect(await firstInSight(page)).toBe("Row 300 at 0");
  await page.evaluate(() => {
    const { change, row } = window.listOnTrial;
    change((rows) => [row(9001), row(9002), row(9003), ...rows]);
  });
  await page.getByRole("listitem").and(page.locator('[aria-posinset="304"]')).filter({ hasText: "Row 300" }).waitFor();
  await expect.poll(() => firstInSight(page)).toBe("Row 300 at 0");
  await page.evaluate(() => window.listOnTrial.change((rows) => rows.filter(({ id }) => id < 9000 && id % 7 !== 1)));
  await page.getByRole("listitem").and(page.locator('[aria-posinset="258"]')).filter({ hasText: "Row 300" }).waitFor();
  await expect.poll(() => firstInSight(page)).toBe("Row 300 at 0");
});
