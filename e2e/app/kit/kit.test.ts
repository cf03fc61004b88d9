import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { finger } from "../../support/finger";
import { setStage } from "../../support/stage";

const stage = setStage();

const open = (page: string): Promise<Page> =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=${page}`);

/** An input method composes characters as phones and Chinese keyboards do. */
async function inputMethod(page: Page) {
  const session = await page.context().newCDPSession(page);
  return {
    compose: (text: string) =>
      session.send("Input.imeSetComposition", { text, selectionStart: text.length, selectionEnd: text.length }),
    commit: (text: string) => session.send("Input.insertText", { text }),
  };
}

const caretOf = (page: Page) =>
  page.evaluate(() => {
    const { value, selectionStart } = document.activeElement as HTMLInputElement;
    return `${value.slice(0, selectionStart ?? 0)}|${value.slice(selectionStart ?? 0)}`;
  });

test("characters composed in the middle of a text are cut to the limit only after the composition ends", async () => {
  const page = await open("forms");
  const name = page.getByRole("textbox", { name: "Display Name" });
  await name.fill("一二三四五六七八九十甲乙丙");
  for (let step = 0; step < 10; step += 1) await name.press("ArrowLeft");

  const keyboard = await inputMethod(page);
  await keyboard.compose("ni'hao'ma");
  expect(await caretOf(page)).toBe("一二三ni'hao'ma|四五六七八九十甲乙丙");
  await keyboard.commit("你好吗");
  expect(await caretOf(page)).toBe("一二三你好|四五六七八九十甲乙丙");
  await page.getByRole("status").filter({ hasText: "Maximal 15 characters" }).waitFor();

  await keyboard.compose("shi");
  await keyboard.commit("是");
  expect(await caretOf(page)).toBe("一二三你好|四五六七八九十甲乙丙");
});

test("a field for digits also takes the wide ones of Chinese keyboards", async () => {
  const page = await open("rows");
  await page.getByRole("textbox", { name: "Password" }).fill("１、４");
  await page.keyboard.press("ArrowLeft");
  const keyboard = await inputMethod(page);
  await keyboard.compose("２３");
  await keyboard.commit("２３");
  expect(await caretOf(page)).toBe("123|4");
});

test("Enter in a dialog's field does not also press the button that gets the focus back", async () => {
  const page = await open("forms");
  const opener = page.getByRole("button", { name: "Fast Join" });
  await opener.evaluate((button) => {
    button.addEventListener("click", () => button.setAttribute("aria-pressed", "true"));
    button.focus();
    window.kit.KVInputAlert.showInputDialog({});
  });
  await page.getByRole("dialog").getByRole("textbox").press("Enter");
  await expect.poll(() => opener.evaluate((button) => button === document.activeElement)).toBe(true);
  expect(await opener.getAttribute("aria-pressed")).toBeNull();
});

test("a dialog closes itself, not the one above it, and restores the focus", async () => {
  const page = await open("forms");
  const opener = page.getByRole("button", { name: "Fast Join" });
  await opener.focus();
  await page.evaluate(() => {
    const { KVLoading, KVRoleChangeDialog } = window.kit;
    KVLoading.showLoading();
    KVRoleChangeDialog.show("You are a speaker now");
    KVLoading.dismiss();
  });
  await expect.poll(() => page.getByRole("dialog").count()).toBe(1);
  await page.getByRole("dialog", { name: "You are a speaker now" }).waitFor();
  // An on-screen keyboard removes the focus when it closes.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await page.keyboard.press("Escape");
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  expect(await opener.evaluate((button) => button === document.activeElement)).toBe(true);
});

test("a script closes a dialog at once with its button, though the box covers the middle of the page", async () => {
  const page = await open("forms");
  await page.evaluate(() => window.kit.KVRoleChangeDialog.show("You are a speaker now"));
  await page.getByRole("button", { name: "Close" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

test("a wait that ends at once shows nothing", async () => {
  const page = await open("forms");
  await page.evaluate(() => {
    window.kit.KVLoading.showLoading();
    window.kit.KVLoading.dismiss();
  });
  await page.getByRole("button", { name: "Log In" }).click();
  await page.getByRole("status").filter({ hasText: "Copied" }).waitFor();
});

test("an alert is closed before its answer runs, and answers once", async () => {
  const page = await open("forms");
  await page.evaluate(() => {
    const { CommonAlert, GlobalStatic } = window.kit;
    const confirm = () => (document.title += ` ${GlobalStatic.context.pages.length}`);
    CommonAlert.showAlert({ title: "Leave?", leftButtonTitle: "Stay", rightButtonTitle: "Leave", confirm });
  });
  await page.getByRole("button", { name: "Leave" }).dblclick();
  expect(await page.title()).toBe("Kit 1");
});

test("pulling a list down refreshes it, and its end loads more", async () => {
  const page = await open("lists");
  await page.getByText("Row 0", { exact: true }).waitFor();
  const drag = await finger(page);
  await drag(200, 450);
  await page.getByText("Refreshed").waitFor();
  const laterRow = page.getByText("Row 60", { exact: true });
  while (!(await laterRow.isVisible())) await drag(700, 450);
});

test("a long list shows its rows in a turned frame too, however far it is scrolled", async () => {
  const page = await open("lists");
  await page.getByText("Row 0", { exact: true }).waitFor();
  await page.evaluate(() => window.kit.landscape());
  const drag = await finger(page, "sideways");
  for (let round = 0; round < 5; round += 1) await drag(50, 350);
  const rowInTheMiddle = () => page.evaluate(() => document.elementFromPoint(190, 60)?.textContent);
  await expect.poll(rowInTheMiddle).toMatch(/^Row \d\d$/);
});

test("half-way through a drag, the labels of both tabs have half-way sizes", async () => {
  const page = await open("tabs");
  await page.evaluate(() => {
    const row = document.querySelector("[role=tabpanel]")?.parentElement as HTMLElement;
    row.style.scrollSnapType = "none";
    row.scrollTo({ left: row.clientWidth / 2, behavior: "instant" });
  });
  const sizes = () =>
    page.evaluate(() =>
      [...document.querySelectorAll("[role=tab]")]
        .slice(0, 2)
        .map((tab) => Math.round(Number.parseFloat(getComputedStyle(tab).fontSize) * 10) / 10),
    );
  await expect.poll(sizes).toEqual([19.5, 19.5]);
});

test("a script that scrolls to a control, however it does, stays on the tab", async () => {
  const page = await open("tabs");
  const turned = await page.evaluate(async () => {
    const panel = document.querySelector("[role=tabpanel]") as HTMLElement;
    const row = panel.parentElement as HTMLElement;
    panel.style.position = "relative";
    const turned: string[] = [];
    // A whole row, and small buttons at both edges.
    for (const place of ["left: 0; right: 0", "left: 8px; width: 24px", "right: 8px; width: 24px"]) {
      const control = document.createElement("button");
      control.style.cssText = `position: absolute; ${place}`;
      panel.append(control);
      for (const inline of ["start", "center", "end", "nearest"] as const) {
        control.scrollIntoView({ inline, behavior: "instant" });
        await new Promise((resolve) => setTimeout(resolve, 500));
        if (row.scrollLeft !== 0) turned.push(`${place}: ${inline}`);
        row.scrollTo({ left: 0, behavior: "instant" });
      }
    }
    return turned;
  });
  expect(turned).toEqual([]);
});

test("scrolling across a ruler does not change its number", async () => {
  const page = await open("tabs");
  const ruler = page.getByRole("slider", { name: "AI lab" });
  const { y = 0, height = 0 } = (await ruler.boundingBox()) ?? {};
  const drag = await finger(page);
  await drag(y + height / 2, y + height / 2 + 150);
  await expect.poll(() => ruler.inputValue()).toBe("3");
});

test.each([
  ["emoji", "👨‍👩‍👧‍👦".repeat(80)],
  ["right-to-left words", "مرحبا بالعالم ".repeat(40)],
  ["one endless word", "x".repeat(900)],
  ["nothing", ""],
])("%s keep the layout", async (_, text) => {
  const page = await open("forms");
  await page.evaluate((text) => {
    const { CommonAlert, KVQiyeAccountDialog, KVRoleChangeDialog, KVSyncWeixinInfoDialog, KVToast } = window.kit;
    KVRoleChangeDialog.show(text);
    KVQiyeAccountDialog.show({ title: text, wxNumber: text, buttonTitle: text, onCaptureNumber() {} });
    KVSyncWeixinInfoDialog.showSyncWeixinInfoDialog({ headerUrl: "", nickName: text, save: async () => true });
    CommonAlert.showAlert({ title: text, content: text, leftButtonTitle: "Stay", rightButtonTitle: "Leave" });
    KVToast.show(text);
  }, text);
  const leave = page.getByRole("button", { name: "Leave" });
  await leave.waitFor();
  const overflow = await page.evaluate(() => {
    const boxes = [...document.querySelectorAll("[role=dialog], [role=dialog] button, [role=status] > *")];
    return boxes.filter((box) => {
      const { left, right } = box.getBoundingClientRect();
      return left < 0 || right > innerWidth || box.scrollWidth > box.clientWidth + 1;
    }).length;
  });
  expect(overflow).toBe(0);
  await leave.click();
});

test.each(["forms", "tabs", "invite", "rows", "foot", "room"])(
  "each control of the page %s has a name, and each picture is there",
  async (name) => {
    const page = await open(name);
    await page.locator("#app button").first().waitFor();
    const lines = (await page.locator("body").ariaSnapshot()).split("\n");
    const controls = lines.filter((line) => /^\s*- (button|checkbox|switch|slider|tab|textbox)\b/.test(line));
    expect(controls.length).toBeGreaterThan(3);
    expect(controls.filter((line) => !line.includes('"'))).toEqual([]);
    await page.waitForLoadState("networkidle");
    const missing = await page.evaluate(() => [...document.images].filter((image) => image.naturalWidth === 0).length);
    expect(missing).toBe(0);
  },
);

test("pictures appear after a line that broke while they were loading is back", async () => {
  const page = await newPerson(stage.browser, "about:blank");
  await page.route("**/*.svg", (route) => route.abort());
  await page.goto(`${stage.service.appOrigin}/e2e/pages/kit.html?page=forms`);
  const isDrawn = () =>
    page.evaluate(() => {
      const pictures = [...document.images];
      return pictures.length > 0 && pictures.every(({ naturalWidth }) => naturalWidth > 0);
    });
  await page.getByRole("button", { name: "Log In" }).waitFor();
  expect(await isDrawn()).toBe(false);
  await page.unroute("**/*.svg");
  await expect.poll(isDrawn).toBe(true);
});
