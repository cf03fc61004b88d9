import { expect, test } from "vitest";
import { accountKey, emailKey } from "./accountKey";

test.each([
  ["13800000001", { uac: 86, mobile: "13800000001" }],
  ["008613800000001", { uac: 86, mobile: "13800000001" }],
  ["00868613800000001", { uac: 86, mobile: "13800000001" }],
  ["0049015112345678", { uac: 49, mobile: "15112345678" }],
  ["004915112345678", { uac: 49, mobile: "15112345678" }],
  ["00494915112345678", { uac: 49, mobile: "15112345678" }],
  ["138 0000-0001", { uac: 86, mobile: "13800000001" }],
  ["+86 138 0000 0001", { uac: 86, mobile: "13800000001" }],
  ["0086+86 138 0000 0001", { uac: 86, mobile: "13800000001" }],
  ["00860086 138 0000 0001", { uac: 86, mobile: "13800000001" }],
  ["0086+49 (0)151 12345678", { uac: 49, mobile: "15112345678" }],
  ["+49 151/12345678", { uac: 49, mobile: "15112345678" }],
  ["0086＋１3052345678", { uac: 1, mobile: "3052345678" }],
  ["Ben@Example.org", { email: "ben@example.org" }],
  ["ben", undefined],
  ["+", undefined],
])("%s is read as one account", (written, key) => {
  expect(accountKey(written)).toEqual(key);
});

test("a very long text is refused at once", { timeout: 20_000 }, () => {
  expect(emailKey(`a@${".".repeat(200_000)}@`)).toBeUndefined();
  expect(accountKey("\u0301\u0316".repeat(500_000))).toBeUndefined();
});
