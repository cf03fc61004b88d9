import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { IMFactoryHelper } from "./IMFactoryHelper";
import type { KVIMContentBean } from "./KVIMContentBean";

let popups: IMFactoryHelper;
let count: number;

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  popups = new IMFactoryHelper();
  count = 0;
  popups.onResume();
});

/** Lines named a, b, c and so on. */
function say(lines: number): void {
  for (let left = lines; left > 0; left -= 1) {
    popups.add({ content: String.fromCharCode(97 + count) } as KVIMContentBean);
    count += 1;
  }
}
const shown = () => popups.displayList.map(({ imContentBean }) => imContentBean.content).join("");
const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);

test("a single line is shown for five seconds, and then no timer runs", () => {
  say(1);
  expect(shown()).toBe("a");
  wait(4);
  expect(shown()).toBe("a");
  wait(1);
  expect(shown()).toBe("");
  expect(vi.getTimerCount()).toBe(0);
});

test("at most three lines are shown, the newest first; while others wait, for two seconds", () => {
  say(5);
  expect(shown()).toBe("cba");
  wait(1);
  expect(shown()).toBe("cba");
  wait(1);
  expect(shown()).toBe("ed");
  wait(5);
  expect(shown()).toBe("");
});

test("lines wait during a pause; then the next one replaces the oldest", () => {
  say(3);
  popups.stopTimer();
  say(3);
  wait(60);
  expect(shown()).toBe("cba");
  popups.onResume();
  expect(shown()).toBe("dcb");
  wait(1);
  expect(shown()).toBe("fed");
});

test("when fewer than three lines were shown and all of them end, two follow", () => {
  say(2);
  popups.stopTimer();
  say(4);
  wait(60);
  popups.onResume();
  expect(shown()).toBe("cba");
  wait(1);
  expect(shown()).toBe("edc");
});

test("cleared lines do not come back", () => {
  say(5);
  popups.clearMessage();
  expect(shown()).toBe("");
  wait(10);
  expect(shown()).toBe("");
  say(1);
  expect(shown()).toBe("f");
});
