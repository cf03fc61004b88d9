import type { BrowserContext } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { signIn } from "../e2e/support/signIn";
import { setStage } from "../e2e/support/stage";
import { seed } from "../service/seed";
import { middle, report } from "./measure";

const stage = setStage();
const title = "Monday";

/**
 * The time from opening the address to the room's heading. `taps` are tapped on the way as soon as possible. In a new
 * tab: a tab that was in a meeting returns to it.
 */
async function timeToRoom(context: BrowserContext, address: string, taps: readonly string[]): Promise<number> {
  const page = await context.newPage();
  await page.goto(address, { waitUntil: "commit" });
  const time = await page.evaluate(
    async ([title, taps]) => {
      // Fields are filled in a moment after their page appears.
      const isFilledIn = () => [...document.querySelectorAll("input")].every(({ value }) => value);
      const there = async (selector: string, text: string) => {
        for (;;) {
          const found = [...document.querySelectorAll<HTMLButtonElement>(selector)].find(
            (element) => element.textContent?.replace("\n", " ") === text && !element.disabled,
          );
          if (found && isFilledIn()) return found;
          await new Promise(requestAnimationFrame);
        }
      };
      for (const tap of taps) (await there("button", tap)).click();
      await there("h1, h2", title);
      return performance.now();
    },
    [title, taps] as const,
  );
  await page.close();
  return time;
}

test("from an invitation's link to the room, against opening the app and joining there", async () => {
  const { meetings } = await seed(stage.service.store, {
    accounts: [{ key: "host", mobile: "13800000009" }],
    meetings: [{ key: "open", organiser: "host", title, begin: "+0m", minutes: 60 }],
  });
  const { appOrigin } = stage.service;
  const page = await newPerson(stage.browser, appOrigin);
  await signIn(page, stage.service, "13800000001", "Anna");
  const number = meetings.open?.meetingid as string;
  // The join page suggests the last number.
  await page.getByRole("button", { name: "Join Meeting" }).click();
  await page.getByRole("textbox", { name: "Meeting ID" }).fill(number);
  await page.getByRole("button", { name: "Join", exact: true }).click();
  // The request for the camera covers it.
  await page.locator("h1", { hasText: title }).waitFor();
  await page.close();

  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    baseline.push(await timeToRoom(page.context(), appOrigin, ["Join Meeting", "Join"]));
    ours.push(await timeToRoom(page.context(), `${appOrigin}/?meetingid=${number}&pwd=`, []));
  }
  report("Room opened by a link", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.1 });
});
