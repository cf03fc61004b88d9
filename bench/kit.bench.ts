/*
 * Checks the app's own interface parts against a frame's time, bare counterparts or a fixed size.
 * The speed tests open `kit.html` at a chosen page through `open`, and switch views there with
 * `window.show` or call `window.kit`. The last test needs no browser: it bundles the kit in memory
 * and weighs the result.
 */
import { gzipSync } from "node:zlib";
import react from "@vitejs/plugin-react";
import type { Page } from "playwright-core";
import { build, type Rolldown } from "vite";
import { test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { setStage } from "../e2e/support/stage";
import { drawPictures } from "../scripts/drawPictures";
import { frame, middle, report } from "./measure";
import { slowestFrame } from "./support/slowestFrame";
import { threadTime } from "./support/threadTime";

const stage = setStage();

const open = (page: string): Promise<Page> =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=${page}`);

test("scrolling 5,000 rows, the script of the slowest frame against a frame's time", async () => {
  const page = await open("longList");
  await page.getByText("Row 5", { exact: true }).waitFor();
  // Loading that is still going on would otherwise add its script to the measured frames.
  await page.waitForLoadState("networkidle");
  report("Slowest frame of a long list", { ours: await slowestFrame(page), baseline: frame, unit: "ms", aim: 1 });
});

test("opening a list of 5,000 rows at its 4,900th, against a bare Virtuoso", async () => {
  const page = await open("baselines");
  const times = await page.evaluate(async () => {
    const nextFrame = () => new Promise(requestAnimationFrame);
    /** Milliseconds until the row has not moved for three frames. */
    const openingOf = async (view: "longList" | "bareList") => {
      window.show("nothing");
      // The empty view gets five frames to replace the previous list, so that its removal is not
      // counted in the next opening.
      for (let frame = 0; frame < 5; frame += 1) await nextFrame();
      const start = performance.now();
      window.show(view);
      let last: number | undefined;
      let stands = start;
      for (let still = 0; still < 3; ) {
        await nextFrame();
        const row = [...document.querySelectorAll("p")].find(({ textContent }) => textContent === "Row 4900");
        // A row that is in the document but hidden counts as absent, which starts the count of
        // still frames again.
        const top = row?.checkVisibility({ visibilityProperty: true }) ? row.getBoundingClientRect().top : undefined;
        still = top !== undefined && top === last ? still + 1 : 0;
        // Remembers when the row last changed its place. If it first shows at 300 px in frame 4
        // and stays there in frames 5, 6 and 7, `still` goes 0, 1, 2, 3 and the result is the time
        // of frame 4: the three frames of waiting are not charged.
        if (still === 0) stands = performance.now();
        last = top;
      }
      return stands - start;
    };
    const ours: number[] = [];
    const bare: number[] = [];
    for (let round = 0; round < 21; round += 1) {
      ours.push(await openingOf("longList"));
      bare.push(await openingOf("bareList"));
    }
    return { ours, bare };
  });
  const [ours, baseline] = [middle(times.ours), middle(times.bare)];
  report("Opening a long list at a row", { ours, baseline, unit: "ms", aim: 1.2 });
});

test("a letter typed into a growing field, against a bare textarea", async () => {
  const page = await open("baselines");
  const taskTime = await threadTime(page, "TaskDuration");
  // Both views use the same field name and start with the same 110 characters. Filling happens
  // before the first reading of the task time, so the difference covers just the 100 key presses.
  const letterIn = async (view: "growingField" | "bareField") => {
    await page.evaluate((view) => window.show(view), view);
    const field = page.getByRole("textbox", { name: "Field" });
    await field.fill("Some words ".repeat(10));
    const before = await taskTime();
    for (let letter = 0; letter < 100; letter += 1) await field.press("a");
    return ((await taskTime()) - before) / 100;
  };
  // The first pass over both views is a warm-up, and its results are dropped.
  await letterIn("growingField");
  await letterIn("bareField");
  const times = { ours: await letterIn("growingField"), baseline: await letterIn("bareField") };
  report("A letter in a growing field", { ...times, unit: "ms", aim: 1.5 });
});

test("opening a dialog, against a frame's time", async () => {
  const page = await open("forms");
  const times = await page.evaluate(async () => {
    const { CommonAlert } = window.kit;
    const times: number[] = [];
    for (let round = 0; round < 30; round += 1) {
      // Gives the dialog of the previous round time to leave, since the check below takes the
      // first dialog it finds.
      await new Promise((resolve) => setTimeout(resolve, 150));
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      const alert = CommonAlert.showAlert({ title: "Leave?", leftButtonTitle: "Stay", rightButtonTitle: "Leave" });
      // The next frame must show it.
      await new Promise(requestAnimationFrame);
      const isThere = document.querySelector("[role=dialog]")?.getBoundingClientRect().width === 240;
      // A dialog that is missing or not yet 240 px wide counts as infinitely slow. The median
      // tolerates a few such rounds, but 15 of the 30 are enough to make it infinite.
      times.push(isThere ? performance.now() - start : Number.POSITIVE_INFINITY);
      alert.remove();
    }
    return times;
  });
  report("Opening a dialog", { ours: middle(times), baseline: frame, unit: "ms", aim: 1.1 });
});

test("the kit of the first page, against 30 KB", async () => {
  // Matches relative imports, the app's components and the entry itself. Packages such as `react`
  // do not match and stay out of the bundle.
  const isKit = /^\.|app\/components|firstPageKit/;
  const built = (await build({
    configFile: false,
    plugins: [react(), drawPictures()],
    logLevel: "warn",
    build: {
      write: false,
      rolldownOptions: {
        input: "bench/support/firstPageKit.ts",
        preserveEntrySignatures: "strict",
        // The second condition also leaves out relative imports that lead to the app's lower
        // layers: `./Button` is bundled, but `../core/x` is external although it begins with a
        // dot.
        external: (id) => !isKit.test(id) || /\/(core|platform|bridges|requests)\//.test(id),
      },
    },
  })) as Rolldown.RolldownOutput;
  // Code and style sheets are compressed one file at a time and then summed. Other assets count as
  // 0.
  const sizes = built.output.map((file) => {
    if (file.type === "chunk") return gzipSync(file.code).length;
    return file.fileName.endsWith(".css") ? gzipSync(file.source).length : 0;
  });
  const kilobytes = sizes.reduce((sum, size) => sum + size, 0) / 1024;
  report("Kit of the first page", { ours: kilobytes, baseline: 30, unit: "KB", aim: 1 });
});
