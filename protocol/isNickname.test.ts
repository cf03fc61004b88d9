import { expect, test } from "vitest";
import { isNickname } from "./isNickname";

test.each([
  ["Ann", true],
  ["十五个字也可以用作昵称没有问题", true],
  ["👩‍🚀", true],
  ["ق", true],
  ["", false],
  [" \u3000\u00a0", false],
  ["\u200b\u2060\u202e", false],
  ["\u3164\u2800", false],
  ["sixteen letters!", false],
])("%j is a valid name: %s", (text, expected) => {
  expect(isNickname(text)).toBe(expected);
});
