/*
 * Seeds a company of 10,000 people and measures two costs on it: the longest task that a tap on
 * "Select all" causes, and the time to read the address book compared with its bare queries. The
 * same page serves both: it signs in and opens the choice of colleagues for `chooseAll`, then goes
 * to a second address where the reads are timed. Both measurements keep the fastest round and hand
 * it to `report`.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { press } from "../e2e/support/signIn";
import { setStage } from "../e2e/support/stage";
import { seed } from "../service/seed";
import { largeCompany } from "../service/testing/largeCompany";
import { frame, report } from "./measure";
import { slowestTask } from "./support/slowestTask";

const stage = setStage();

/** The fastest of several taps that select the whole company: other programs can only slow them down. */
async function chooseAll(page: Page): Promise<number> {
  const tasks: number[] = [];
  for (let round = 0; round < 9; round += 1) {
    const tap = async () => {
      await page.getByRole("checkbox", { name: "Select all" }).click();
      // The box flips with every tap, so round 0 waits for it to be checked and round 1 for it to
      // be unchecked. The wait belongs to the timed action: without it the measurement could end
      // before the page has reacted.
      await page.getByRole("checkbox", { name: "Select all", checked: round % 2 === 0 }).waitFor();
    };
    tasks.push(await slowestTask(page, tap));
  }
  return Math.min(...tasks);
}

test("an address book of 10,000 people", async () => {
  const { store, appOrigin } = stage.service;
  const { accounts, companies } = await seed(store, largeCompany(10_000));
  const { account = "", password = "" } = accounts.own ?? {};
  const page = await newPerson(stage.browser, `${appOrigin}/e2e/pages/onePage.html`);
  await page.evaluate(([account, password]) => window.onePage.signIn(account, password), [account, password] as const);
  await page.evaluate(() => window.onePage.chooseColleagues({ meetingId: "0", invited: [], isOnMeeting: false }));
  await press(page, "+ Invite");
  const ours = await chooseAll(page);
  report('The longest task of a tap on "Select all"', { ours, baseline: frame, unit: "ms", aim: 1 });

  await page.goto(`${appOrigin}/e2e/pages/addressBook.html`);
  // `size` is split off because it serves the check below, while the remaining pair is spread into
  // the report.
  const { size, ...times } = await page.evaluate(async (companyId) => {
    const { read, query } = window.addressBook;
    const time = async (work: () => Promise<unknown>) => {
      const start = performance.now();
      await work();
      return performance.now() - start;
    };
    const ours: number[] = [];
    const baseline: number[] = [];
    for (let round = 0; round < 30; round += 1) {
      ours.push(await time(() => read(companyId)));
      baseline.push(await time(query));
    }
    return {
      ours: Math.min(...ours),
      baseline: Math.min(...baseline),
      size: (await read(companyId))?.companySize,
    };
  }, companies.large ?? "");
  // A read that finds no company leaves `size` undefined and fails here, so a quick but empty
  // answer cannot pass as a good time.
  expect(size).toBe(10_000);
  report("From the stored file to the tree, against the bare queries", { ...times, unit: "ms", aim: 1.5 });
});
