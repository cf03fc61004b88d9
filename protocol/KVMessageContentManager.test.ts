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
  ["not JSON", "hello"],
  ["not an object", '["hello"]'],
  ["null", "null"],
  ["a number as text", '{"message":5}'],
  ["an object without a text", '{"type":"ClientChatMessage"}'],
  ["only blanks", '{"message":" "}'],
])("content without a text: %s", (_, content) => {
  expect(KVMessageContentManager.parseContent(content)).toBeUndefined();
});
