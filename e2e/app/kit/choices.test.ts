import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { finger } from "../../support/finger";
import { setStage } from "../../support/stage";

const stage = setStage();

const open = (page: string): Promise<Page> =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=${page}`);

test.each(["upright", "turned"])(
  "a wheel that is still turning when it is confirmed stops at the row under its mark, %s",
  async (frame) => {
    const page = await open("sheets");
    if (frame === "turned") await page.evaluate(() => window.kit.landscape());
    await page.getByRole("button", { name: "Begin" }).click();
    const days = page.getByRole("listbox", { name: "Day" });
    const { x = 0, y = 0, width = 0, height = 0 } = (await days.boundingBox()) ?? {};
    const [middle, across] = [x + width / 2, y + height / 2];
    if (frame === "turned") await (await finger(page, "sideways", across))(middle, middle + 90);
    else await (await finger(page, "upright", middle))(across, across - 90);

    const [before, after] = await page.evaluate(async () => {
      const wheel = document.querySelector("[role=listbox]") as HTMLElement;
      const centre = (element: Element) => {
        const { top, bottom } = element.getBoundingClientRect();
        return (top + bottom) / 2;
      };
      const away = (row: Element) => Math.abs(centre(row) - centre(wheel));
      // If the mark is exactly between two rows, the lower one counts.
      const underMark = () => [...wheel.children].reverse().sort((one, other) => away(one) - away(other))[0] as Element;
      // By then the browser has sent all scroll events.
      await new Promise(requestAnimationFrame);
      const before = underMark().textContent;
      [...document.querySelectorAll("button")].find(({ textContent }) => textContent === "Confirm")?.click();
      await new Promise((resolve) => setTimeout(resolve, 100));
      return [before, away(underMark()) < 1 && underMark().textContent];
    });
    expect(before).not.toBe("2027-01-01");
    expect(after).toBe(before);
    await page
      .getByRole("status")
      .filter({ hasText: `${before} 10 15` })
      .waitFor();
  },
);

test("a wheel turns by tap, mouse wheel and keys", async () => {
  const page = await open("sheets");
  await page.getByRole("button", { name: "Begin" }).click();
  await page.getByRole("option", { name: "12", exact: true }).click();
  await page.getByRole("listbox", { name: "Minute" }).hover();
  await page.mouse.wheel(0, 100);
  await page.getByRole("listbox", { name: "Day" }).press("End");
  await page.getByRole("button", { name: "Confirm" }).click();
  await page.getByRole("status").filter({ hasText: "2027-12-31 12 30" }).waitFor();
});

test("a slider follows a finger along a turned frame", async () => {
  const page = await open("tabs");
  await page.evaluate(() => window.kit.landscape());
  const ruler = page.getByRole("slider", { name: "AI lab" });
  await expect.poll(async () => (await ruler.boundingBox())?.height).toBeGreaterThan(600);
  const { x = 0, y = 0, width = 0, height = 0 } = (await ruler.boundingBox()) ?? {};
  const drag = await finger(page, "upright", x + width / 2);
  await drag(y + height * 0.3, y + height * 0.8);
  await expect.poll(() => ruler.inputValue()).toBe("8");
});
