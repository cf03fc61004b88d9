import { expect, test } from "vitest";
import { isRectangle } from "./strokes";

test("a long path from a script does not block the board", { timeout: 5000 }, () => {
  expect(isRectangle(`M0,0 L1,1 L2,2 L3,3 ${"1".repeat(250_000)}`)).toBe(false);
});
