/*
 * Measures the form for planning a meeting: how fast its wheel of days opens compared with its
 * wheel of repeat rules, and how much script a typed letter costs compared with a plain field.
 * `openForm` brings a page to the ready form for both tests. The wheels are timed inside the page,
 * while the letters are pressed from Node and read through `threadTime`.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { setStage } from "../e2e/support/stage";
import { report } from "./measure";
import { threadTime } from "./support/threadTime";

const stage = setStage();

const open = (page: string): Promise<Page> => newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/${page}`);

async function openForm(): Promise<Page> {
  const page = await open("onePage.html");
  await page.evaluate(() => window.onePage.planMeeting());
  await page.getByRole("textbox", { name: "Topic" }).waitFor();
  await page.waitForLoadState("networkidle");
  return page;
}

test("opening the wheel with 366 days, against the one with five rules", async () => {
  const page = await openForm();
  const times = await page.evaluate(async () => {
    // Buttons in inert sections are left out, so a tap goes to a section that can be used at the
    // moment. If no button begins with the name, nothing is tapped.
    const buttons = () => [...document.querySelectorAll<HTMLElement>("section:not([inert]) button")];
    const tap = (name: string) =>
      buttons()
        .find(({ textContent }) => textContent?.startsWith(name))
        ?.click();
    /** The next frame must show the wheels. */
    const openingOf = async (row: string) => {
      // Leaves the previous wheel time to close, because a list box that is still there could pass
      // the check below.
      await new Promise((resolve) => setTimeout(resolve, 350));
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      tap(row);
      await new Promise(requestAnimationFrame);
      const isThere = document.querySelector("[role=listbox]")?.getBoundingClientRect().height === 200;
      // A wheel that is not 200 px high in the next frame counts as infinite. The minimum ignores
      // such rounds unless all 21 fail.
      const time = isThere ? performance.now() - start : Number.POSITIVE_INFINITY;
      tap("Cancel");
      return time;
    };
    const [days, rules]: [number[], number[]] = [[], []];
    for (let round = 0; round < 21; round += 1) {
      days.push(await openingOf("Start time"));
      rules.push(await openingOf("Repeat"));
    }
    // Other programs can only slow them down.
    return { ours: Math.min(...days), baseline: Math.min(...rules) };
  });
  report("Opening the wheel of days", { ...times, unit: "ms", aim: 1.5 });
});

test("the script of a letter typed into the topic, against one in a bare field", async () => {
  const letterIn = async (page: Page, name: string) => {
    const scriptTime = await threadTime(page, "ScriptDuration");
    const field = page.getByRole("textbox", { name });
    const type = async () => {
      // Each round starts from an empty field, and emptying it is not measured. The result is the
      // mean of 20 letters.
      await field.fill("");
      const before = await scriptTime();
      for (let letter = 0; letter < 20; letter += 1) await field.press("a");
      return ((await scriptTime()) - before) / 20;
    };
    const times: number[] = [];
    for (let round = 0; round < 11; round += 1) times.push(await type());
    return Math.min(...times);
  };
  const bare = await open("kit.html?page=baselines");
  await bare.evaluate(() => window.show("plainField"));
  // The properties are evaluated in order, so the planning form is opened only after the bare
  // field has been measured.
  const times = { baseline: await letterIn(bare, "Field"), ours: await letterIn(await openForm(), "Topic") };
  report("A letter in the topic", { ...times, unit: "ms", aim: 1.5 });
});
