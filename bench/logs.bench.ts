import { test } from "vitest";
import { newPerson } from "../e2e/support/browser";
import { setStage } from "../e2e/support/stage";
import { middle, report } from "./measure";
import { slowestTask } from "./support/slowestTask";

const stage = setStage();

test("the longest task while five full logs are packed, against one that is packed five times", async () => {
  const logs = 5;
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/logs.html`);
  /**
   * One log is packed more often: the slowest of many tasks is slower just by chance. The median of several rounds, as a
   * single one may coincide with work of the browser itself.
   */
  const packing = async (count: number) => {
    await page.evaluate(async (count) => {
      const { files } = window.logs;
      await files.remove("/logs");
      for (let file = 0; file < count; file += 1) {
        const line = (place: number) =>
          `2027-03-30T15:00:00.${place}Z I [room] ${(place * 7919) % 10007} hears of ${Math.sin(place)}\n`;
        const lines = Array.from({ length: 14_000 }, (_, place) => line(file * 14_000 + place));
        await files.write(`/logs/${file}.log`, lines.join(""));
      }
    }, count);
    const pack = async (times: number) => {
      for (let time = 0; time < times; time += 1) await window.logs.zipLogs();
    };
    const tasks: number[] = [];
    for (let round = 0; round < 7; round += 1) {
      tasks.push(await slowestTask(page, () => page.evaluate(pack, logs / count)));
    }
    return middle(tasks);
  };
  await packing(1);
  const baseline = await packing(1);
  report("Longest task of packing five logs", { ours: await packing(logs), baseline, unit: "ms", aim: 1.3 });
});
