import { observable, runInAction } from "mobx";
import { expect, onTestFinished, test, vi } from "vitest";
import { ChatWindow } from "./ChatWindow";
import type { KVIMContentBean } from "./KVIMContentBean";

const lineAt = (index: number): KVIMContentBean => ({
  index,
  senderUid: "8",
  receiverUid: "0",
  content: String(index),
  timestamp: 0,
  tipTime: "",
});

/** A visit of a chat with so many lines, of which the user has seen some. */
function visit(count: number, seen: number) {
  vi.useFakeTimers();
  const lines = observable.array(
    Array.from({ length: count }, (_, index) => lineAt(index)),
    { deep: false },
  );
  const window = new ChatWindow(lines, seen);
  const stop = window.follow();
  onTestFinished(() => {
    stop();
    vi.useRealTimers();
  });
  const come = (more: number) => {
    for (let left = more; left > 0; left -= 1) runInAction(() => lines.push(lineAt(lines.length)));
  };
  /** The first and the last line, and what comes into view: a line at the upper edge, or the end. */
  const shown = () => {
    const { rows, aim } = window.shown;
    return [rows[0]?.index, rows.at(-1)?.index, typeof aim === "number" ? rows[aim]?.index : aim];
  };
  return { window, come, shown };
}

test.each([
  [50, [30, 69, 49], [10, 69, 29], [0, 69, 9], [0, 79, undefined]],
  [5, [0, 24, 4], [0, 24, 0], [0, 24, 0], [0, 44, undefined]],
  [0, [0, 19, 0], [0, 19, 0], [0, 19, 0], [0, 39, undefined]],
  [80, [60, 79, 79], [40, 79, 59], [20, 79, 39], [20, 79, undefined]],
])("of 80 lines %i are seen: what opens, two pulls back, and one on", (seen, opened, back, further, on) => {
  const { window, shown } = visit(80, seen);
  const steps = [shown()];
  for (const pull of [() => window.loadPreData(), () => window.loadPreData(), () => window.loadMoreData()]) {
    pull();
    steps.push(shown());
  }
  expect(steps).toEqual([opened, back, further, on]);
});

test.each([
  ["where all later lines are shown, it joins them", 60, [40, 80, "end"]],
  ["where some are missing, the view begins anew at the end", 20, [61, 80, "end"]],
])("a new line takes the reader to the end: %s", (_, seen, last) => {
  const { come, shown } = visit(80, seen);
  come(1);
  expect(shown()).toEqual(last);
});

test("the 301st line leaves the last 20", () => {
  const { come, shown } = visit(0, 0);
  come(1);
  vi.advanceTimersByTime(1000);
  come(299);
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual([0, 299, "end"]);
  come(1);
  expect(shown()).toEqual([281, 300, "end"]);
});

test("the first of many lines is shown at once, and the others together", () => {
  const { window, come, shown } = visit(0, 0);
  come(1);
  const first = window.shown;
  expect(shown()).toEqual([0, 0, "end"]);
  come(200);
  expect(window.shown).toBe(first);
  vi.advanceTimersByTime(100);
  expect(shown()).toEqual([0, 200, "end"]);
});
