import { expect, test } from "vitest";
import { isValidPassword } from "./isValidPassword";

test.each([
  ["abcd1234", true],
  ["abcdefgh", false],
  ["12345678", false],
  ["abc123", false],
  ["abcdefghij12345678901", false],
])("%s is a valid password: %s", (text, expected) => {
  expect(isValidPassword(text)).toBe(expected);
});
