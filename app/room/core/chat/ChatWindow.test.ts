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

/** An open chat with `count` lines, of which the user has read `seen`. */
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
  /** The first and the last line, and where the list scrolls to: a line at the top, or the end. */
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
])("with %i of 80 lines read: at the start, two steps back, and one on", (seen, opened, back, further, on) => {
  const { window, shown } = visit(80, seen);
  const steps = [shown()];
  for (const pull of [() => window.loadPreData(), () => window.loadPreData(), () => window.loadMoreData()]) {
    pull();
    steps.push(shown());
  }
  expect(steps).toEqual([opened, back, further, on]);
});

test.each([
  ["it is added if all later lines are shown", 60, [40, 80, "end"]],
  ["otherwise only the last lines are shown", 20, [61, 80, "end"]],
])("a new line scrolls to the end: %s", (_, seen, last) => {
  const { come, shown } = visit(80, seen);
  come(1);
  expect(shown()).toEqual(last);
});

test("with the 301st line, only the last 20 are kept", () => {
  const { come, shown } = visit(0, 0);
  come(1);
  vi.advanceTimersByTime(1000);
  come(299);
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual([0, 299, "end"]);
  come(1);
  expect(shown()).toEqual([281, 300, "end"]);
});

test("of many new lines, the first is shown at once and the others together", () => {
  const { window, come, shown } = visit(0, 0);
  come(1);
  const first = window.shown;
  expect(shown()).toEqual([0, 0, "end"]);
  come(200);
  expect(window.shown).toBe(first);
  vi.advanceTimersByTime(100);
  expect(shown()).toEqual([0, 200, "end"]);
});
