/*
 * Measures how the length of the member list affects the time for which the page is busy.
 * `openRoom` fills the grid page with members and returns `busy`, which takes the growth of the
 * page's task time around an action. One test opens and closes the list repeatedly in rooms of 10
 * and 500; the other sends volume events to 500 members, first with the list closed, then with it
 * open. The list's button has to be on show before `openList` can press it.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { setStage } from "../../e2e/support/stage";
import { middle, report } from "../measure";
import { threadTime } from "../support/threadTime";

const stage = setStage();

/** A room with `count` members, who all speak. */
async function openRoom(count: number) {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/grid.html`);
  await page.waitForFunction(() => window.grid);
  await page.evaluate((count) => {
    const { add, dataModel } = window.grid;
    // No function for video tracks is passed, so the members come without pictures and the list is
    // measured by itself.
    add(Array.from({ length: count }, (_, index) => ({ uid: String(index + 1), userName: `Member ${index + 1}` })));
    for (const { userId } of dataModel.members.onlineList) dataModel.members.setUserAudioStop(userId, false);
    // Brings up the bars, where `openList` finds its button.
    dataModel.change({ isHoverShowing: true });
  }, count);
  // The reading is a running total of the page's tasks, in which waiting between them does not
  // count.
  const taken = await threadTime(page, "TaskDuration");
  /** Milliseconds for which the page was busy during `act`. */
  const busy = async (act: () => Promise<unknown>) => {
    const before = await taken();
    await act();
    return (await taken()) - before;
  };
  return { page, busy };
}

async function openList(page: Page): Promise<void> {
  await page.getByRole("button", { name: /^Participant/ }).click();
  // The first entry is enough to go on; the measured time ends there, whatever the length of the
  // list.
  await page.getByRole("tabpanel", { name: "All" }).getByRole("listitem").first().waitFor();
}

/** Going back hides the bars. */
async function closeList(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Back" }).click();
  // Shows the bars again, or the next `openList` would find no button to press.
  await page.evaluate(() => window.grid.dataModel.change({ isHoverShowing: true }));
  // Lets the work of closing run out, so that the next opening is not charged for it.
  await page.waitForTimeout(500);
}

async function timeToOpen(count: number): Promise<number> {
  const { page, busy } = await openRoom(count);
  const times: number[] = [];
  // Rounds 0 to 7 are eight openings, of which the first is a warm-up and dropped below.
  for (let round = 0; round <= 7; round += 1) {
    times.push(await busy(() => openList(page)));
    await closeList(page);
  }
  await page.context().close();
  return middle(times.slice(1));
}

test("opening the member list in a room of 500, against a room of 10", async () => {
  // The two rooms are measured one after the other, each on a page that is closed before the next
  // opens.
  const baseline = await timeToOpen(10);
  report("Opening a list of 500 members", { ours: await timeToOpen(500), baseline, unit: "ms", aim: 1.5 });
});

test("the volumes of 500 members with the list open, against the same with the list closed", async () => {
  const { page, busy } = await openRoom(500);
  /** Milliseconds for each event. */
  const volumes = async () => {
    const spent = await busy(() =>
      page.evaluate(async () => {
        for (let time = 0; time < 100; time += 1) {
          // Building the speakers is part of the measured time, but equally so with the list open
          // and closed.
          const speakers = Array.from({ length: 500 }, (_, index) => {
            return { uid: String(index + 1), volume: (index + time * 7) % 100, pts: 0 };
          });
          window.grid.emit("onPlayVolumeIndication", { speakers, totalVolume: 60 });
          // Continues after the frame, so that each event is drawn separately and not merged with
          // the next.
          await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
        }
      }),
    );
    // 100 events were sent, so 250 ms of work would be 2.5 ms for each.
    return spent / 100;
  };
  // A warm-up; the run after it is the baseline, before the list is opened for the first time.
  await volumes();
  const baseline = await volumes();
  await openList(page);
  // Another warm-up, since the code that updates the open list has not run until now.
  await volumes();
  report("Volumes of 500 with their list open", { ours: await volumes(), baseline, unit: "ms", aim: 2 });
});
