import { expect, test } from "vitest";
import { isEmail, isValidPassword } from "./accountChecks";

test.each([
  ["anna.lee+kestova@mail.example.com", true],
  ["anna@example", false],
  ["anna@example.com now", false],
  ["13800138000", false],
])("%s is an e-mail address: %s", (text, expected) => {
  expect(isEmail(text)).toBe(expected);
});

test.each([
  ["abcd1234", true],
  ["abcdefgh", false],
  ["12345678", false],
  ["abc123", false],
  ["abcdefghij12345678901", false],
])("%s will do as a password: %s", (text, expected) => {
  expect(isValidPassword(text)).toBe(expected);
});
