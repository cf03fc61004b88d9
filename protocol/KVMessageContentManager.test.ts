import { expect, test } from "vitest";
import { KVMessageContentManager } from "./KVMessageContentManager";

test("a typed text arrives unchanged, in the format that all apps read", () => {
  const text = '"quoted" \\ two\nlines <b>😀</b>';
  expect(KVMessageContentManager.parseContent(KVMessageContentManager.packageContent(text))).toBe(text);
  expect(KVMessageContentManager.packageContent("abc")).toBe(
    '{"source":"client","type":"ClientChatMessage","message":"abc"}',
  );
});

test.each([
  ["not JSON", "hello", undefined],
  ["not an object", '["hello"]', undefined],
  ["null", "null", undefined],
  ["a number as text", '{"message":5}', undefined],
  ["an object without a text", '{"type":"ClientChatMessage"}', undefined],
  ["only blanks", '{"message":" "}', undefined],
])("content without a text: %s", (_, content, text) => {
  expect(KVMessageContentManager.parseContent(content)).toBe(text);
});
