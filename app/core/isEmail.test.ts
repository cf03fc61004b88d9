import { expect, test } from "vitest";
import { isEmail } from "./isEmail";

test.each([
  ["anna.lee+kestova@mail.example.com", true],
  ["anna@example", false],
  ["anna@example.com now", false],
  ["13800138000", false],
])("%s is an e-mail address: %s", (text, expected) => {
  expect(isEmail(text)).toBe(expected);
});
