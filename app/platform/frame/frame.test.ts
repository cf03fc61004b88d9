import { beforeEach, expect, test } from "vitest";
import { frame, toFrame, wide } from "./frame";

const notched = { top: 44, right: 0, bottom: 34, left: 0 };

beforeEach(() => {
  frame.change({
    width: 375,
    height: 812,
    pushed: 0,
    insets: notched,
    upright: true,
    large: false,
    turn: false,
    beside: false,
  });
  wide(false);
});

test("an upright phone that cannot turn its screen turns the frame to the right", () => {
  frame.change({ turn: true });
  expect(frame).toMatchObject({ width: 812, height: 375, turned: true, top: 0, right: 34, bottom: 0, left: 44 });
  // The window's upper right corner is where the frame begins.
  expect(toFrame(375, 0)).toEqual({ x: 0, y: 0 });
  expect(toFrame(0, 812)).toEqual({ x: 812, y: 375 });
});

test("a phone that is held on its side needs no turn", () => {
  frame.change({ turn: true, width: 812, height: 375, upright: false });
  expect(frame).toMatchObject({ width: 812, height: 375, turned: false });
});

test.each([
  ["on its side", { width: 812, height: 375, upright: false }, true],
  ["upright with an open keyboard", { height: 330 }, false],
  ["upright in a turned frame", { turn: true }, true],
  ["as a narrow window of a desktop", { width: 500, height: 800, upright: false, large: true }, false],
])("pages of a phone %s lie on their side: %s", (_, situation, isOnSide) => {
  frame.change(situation);
  expect(frame.isOnSide).toBe(isOnSide);
});

test("a desktop shows a column, and the whole window to a meeting", () => {
  frame.change({ width: 1400, height: 800, upright: false, large: true });
  expect(frame).toMatchObject({ x: 485, width: 430, height: 800 });
  expect(toFrame(500, 20)).toEqual({ x: 15, y: 20 });
  wide(true);
  expect(frame).toMatchObject({ x: 0, width: 1400, height: 800, column: 430 });
});

test.each([
  ["a computer", 1280, 720, 905],
  ["a small window, whose bar needs more room", 900, 600, 580],
  ["a smaller one, where the page covers the meeting", 899, 600, 899],
  ["an upright tablet", 820, 1180, 445],
  ["an upright tablet with an open keyboard", 820, 770, 445, true],
  ["an unfolded phone", 690, 829, 360],
])("the width of a meeting with an open page beside it on %s", (_, width, height, left, upright = width < height) => {
  frame.change({ width, height, upright, large: true, beside: true });
  wide(true);
  expect(frame.rest).toBe(left);
  frame.change({ beside: false });
  expect(frame.rest).toBe(width);
});

test("on a phone, a page covers the meeting", () => {
  frame.change({ width: 932, height: 430, upright: false, beside: true });
  expect(frame).toMatchObject({ side: 0, rest: 932 });
});
