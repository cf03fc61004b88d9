/*
 * Measures the video grid on a page that is fed through `window.grid`, without a meeting or other
 * members' browsers. The first test turns through ten pages of videos with a drag and takes the
 * longest task of each turn. The second sends volume events for 500 members, one per frame, and
 * subtracts the script time of the same number of frames without events.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { finger } from "../../e2e/support/finger";
import { setStage } from "../../e2e/support/stage";
import { frame, middle, report } from "../measure";
import { slowestTask } from "../support/slowestTask";
import { threadTime } from "../support/threadTime";

const stage = setStage();

/** A grid with `count` members, who all send the fake camera's video. */
async function openGrid(count: number): Promise<Page> {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/grid.html`);
  await page.waitForFunction(() => window.grid);
  await page.evaluate(async (count) => {
    // The camera is opened once; the members get clones of its track, which can be stopped
    // independently of each other.
    const camera = await navigator.mediaDevices.getUserMedia({ video: { width: 640, height: 360 } });
    const members = Array.from({ length: count }, (_, index) => {
      return { uid: String(index + 1), userName: `Member ${index + 1}`, shape: [640, 360] as [number, number] };
    });
    window.grid.add(members, () => camera.getVideoTracks()[0]?.clone() as MediaStreamTrack);
    for (const { uid } of members) window.grid.dataModel.members.setUserAudioStop(uid, false);
  }, count);
  // Member 4 is the last on the first page, as a page holds four.
  await page.waitForFunction(() => window.grid.isSeen("4"));
  await page.waitForTimeout(1000);
  return page;
}

test("turning a page of videos, the longest task against a frame's time", async () => {
  const page = await openGrid(40);
  const drag = await finger(page);
  const tasks: number[] = [];
  // 40 members fill ten pages, so nine turns reach the last one. Turn 1 waits for member 5, turn 9
  // for member 37.
  for (let turn = 1; turn <= 9; turn += 1) {
    const turnPage = async () => {
      await drag(750, 150);
      await page.waitForFunction((uid) => window.grid.isSeen(uid), String(4 * turn + 1));
      // Keeps the work that follows the first visible video within the measured turn.
      await page.waitForTimeout(500);
    };
    tasks.push(await slowestTask(page, turnPage));
  }
  report("Longest task of a page turn", { ours: middle(tasks), baseline: frame, unit: "ms", aim: 1 });
});

test("the volumes of 500 members who all speak, with the cells that show them, against 2 ms of script", async () => {
  const page = await openGrid(500);
  const scriptTime = await threadTime(page, "ScriptDuration");
  // The events are built in the page beforehand and kept there, so that making them adds nothing
  // to the measured script time.
  const events = await page.evaluateHandle(() =>
    Array.from({ length: 100 }, (_, time) =>
      Array.from({ length: 500 }, (_, index) => {
        // Volumes run from 0 to 99 and move by 7 with each event: member 1 has 0, 7, 14 and so on,
        // starting again at 5 after 98. No cell can skip an event as unchanged.
        return { uid: String(index + 1), volume: (index + time * 7) % 100, pts: 0 };
      }),
    ),
  );
  /** Milliseconds of script per frame, with or without volume events from the engine. */
  const frameTime = async (isTold: boolean) => {
    const before = await scriptTime();
    await events.evaluate(async (events, isTold) => {
      for (const speakers of events) {
        if (isTold) window.grid.emit("onPlayVolumeIndication", { speakers, totalVolume: 60 });
        // The timer set within the frame callback lets that frame finish first, so two events do
        // not share one.
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      }
    }, isTold);
    return ((await scriptTime()) - before) / 100;
  };
  // A warm-up, whose result is dropped.
  await frameTime(true);
  // The loop and the page's own work occur in both runs and cancel out: 3 ms with events and 1 ms
  // without would give 2 ms.
  const ours = (await frameTime(true)) - (await frameTime(false));
  report("Volumes of 500 speakers, drawn", { ours, baseline: 2, unit: "ms", aim: 1 });
});
