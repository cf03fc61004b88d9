import { expect, test } from "vitest";
import { isScreenUid, realUid, screenUid } from "./uids";

test.each([
  ["a member's own stream", "7", "7", false],
  ["his shared screen", "34359738375", "7", true],
  ["an id beyond 53 bits", "123456755012345678", "123456755012345678", false],
])("the owner of %s", (_, stream, owner, isScreen) => {
  expect(realUid(stream)).toBe(owner);
  expect(isScreenUid(stream)).toBe(isScreen);
  expect(realUid(screenUid(stream))).toBe(owner);
});
