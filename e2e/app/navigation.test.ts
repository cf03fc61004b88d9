import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../support/browser";
import { takesTouch } from "../support/finger";
import { pressBack } from "../support/pressBack";
import { setStage } from "../support/stage";

const stage = setStage();

const open = (options = {}) =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/navigation.html`, options);
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();
const headings = (page: Page) => page.getByRole("heading").allTextContents();
const focused = (page: Page) => page.evaluate(() => document.activeElement?.getAttribute("aria-label"));

test("a covered page cannot be used, and is unchanged when it is shown again", async () => {
  const page = await open();
  const content = page.getByRole("heading", { name: "Home" }).locator("..");
  await content.evaluate((element) => element.scrollTo(0, 30));
  await page.getByLabel("Text of Home").fill("half a word");
  await press(page, "Open a page");
  await page.getByText("Home", { exact: true }).waitFor({ state: "hidden" });
  expect(await headings(page)).toEqual(["Next"]);
  expect(await focused(page)).toBe(null);
  await press(page, "Close Next");
  expect(await page.getByLabel("Text of Home").inputValue()).toBe("half a word");
  expect(await content.evaluate((element) => element.scrollTop)).toBe(30);
});

test.each([
  ["the button that had it", "visible", "BUTTON"],
  ["the page if that button is hidden by now", "hidden", "SECTION"],
])("when a page closes, the focus returns to %s", async (_, visibility, focused) => {
  const page = await open();
  await press(page, "Open a page");
  const button = page.getByRole("button", { name: "Open a page", includeHidden: true }).first();
  await button.evaluate((element, visibility) => Object.assign(element.style, { visibility }), visibility);
  await press(page, "Close Next");
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).toBe(focused);
});

test.each(["reduce", "no-preference"] as const)(
  "the second of two quick taps closes nothing else: %s",
  async (motion) => {
    const page = await open({ reducedMotion: motion });
    await press(page, "Open a page");
    await press(page, "Open a page");
    const close = page.getByRole("button", { name: "Close Next" }).last();
    // Waits until the page has slid in.
    await close.hover();
    const box = await close.boundingBox();
    await page.mouse.dblclick((box?.x ?? 0) + 5, (box?.y ?? 0) + 5, { delay: 30 });
    await takesTouch(page);
    expect(await headings(page)).toEqual(["Next"]);
  },
);

test("with reduced motion the next page appears at once", async () => {
  const page = await open({ reducedMotion: "reduce" });
  await press(page, "Open a page");
  const left = () =>
    page.getByRole("heading", { name: "Next" }).evaluate((heading) => heading.getBoundingClientRect().x);
  expect(await left()).toBe(0);
  await press(page, "Close Next");
  expect(await page.getByText("Next", { exact: true }).isVisible()).toBe(false);
});

test("the page below a dialog stays visible, and only the dialog closes", async () => {
  const page = await open();
  await press(page, "Open a dialog");
  expect(await page.getByText("Home", { exact: true }).isVisible()).toBe(true);
  await press(page, "Open a page");
  await page.getByRole("heading", { name: "Next" }).waitFor();
  await page.getByText("Close Dialog").dispatchEvent("click");
  await press(page, "Close Next");
  expect(await headings(page)).toEqual(["Home"]);
});

test("the browser's back button closes what covers a room, and never the room", async () => {
  const page = await open();
  await press(page, "Open a room");
  await press(page, "Open a page");
  await pressBack(page);
  await page.getByRole("heading", { name: "Room" }).waitFor();
  await pressBack(page);
  await page.waitForTimeout(100);
  expect(await headings(page)).toEqual(["Room"]);
  await press(page, "Open a dialog");
  await pressBack(page);
  await page.getByRole("heading", { name: "Room" }).waitFor();
});

test("a page that fails to render closes alone", async () => {
  const page = await open();
  page.removeAllListeners("pageerror");
  const error = page.waitForEvent("pageerror");
  await press(page, "Open a broken page");
  expect((await error).message).toBe("This page cannot be drawn");
  await press(page, "Open a dialog");
  expect(await headings(page)).toEqual(["Dialog"]);
});

test("if a home tab cannot be drawn, the others stay", async () => {
  const page = await newPerson(stage.browser, "about:blank");
  page.removeAllListeners("pageerror");
  await page.goto(`${stage.service.appOrigin}/e2e/pages/navigation.html?tabs`);
  await page.getByRole("navigation").getByRole("button", { name: "议程" }).waitFor();
  expect(await page.locator("p").allTextContents()).toEqual(["schedule", "contact", "me"]);
});
