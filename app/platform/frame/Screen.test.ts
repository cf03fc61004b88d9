import { expect, test } from "vitest";
import { frame } from "./frame";
import { Screen } from "./Screen";

const plain = { top: 0, right: 0, bottom: 0, left: 0 };

test("a window without a size counts as a small phone", () => {
  frame.change({ width: 0, height: 0, insets: plain });
  expect([Screen.width, Screen.height]).toEqual([360, 720]);
});

test("a phone on its side reports its upright size, without what the notch covers", () => {
  frame.change({ width: 812, height: 375, upright: false, insets: { ...plain, left: 44, bottom: 21 } });
  expect(Screen.getPortraitScreenSize()).toEqual({ width: 354, height: 768 });
});

test.each([
  [39.9, false],
  [40, true],
])("%d covered pixels at the top are a notch: %s", (top, notch) => {
  frame.change({ insets: { ...plain, top } });
  expect(Screen.isBangsPhone()).toBe(notch);
});
