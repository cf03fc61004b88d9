import { expect, test } from "vitest";
import { hidePassword, readPassword } from "./meetingLink";

test("a password can be read back from a link", () => {
  expect(hidePassword("1234", "abcdef")).toBe("UFBQUA==");
  for (const password of ["", "1234", "a longer one than the key", "密码 ü"]) {
    expect(readPassword(hidePassword(password, "abcdef"), "abcdef")).toBe(password);
  }
  expect(readPassword("UFBQUA", "abcdef")).toBe("1234");
});
