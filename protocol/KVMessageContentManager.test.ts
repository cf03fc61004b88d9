import { expect, test } from "vitest";
import { KVMessageContentManager } from "./KVMessageContentManager";

test("whatever somebody types arrives unchanged, in the form that every app reads", () => {
  const text = '"quoted" \\ two\nlines <b>😀</b>';
  expect(KVMessageContentManager.parseContent(KVMessageContentManager.packageContent(text))).toBe(text);
  expect(KVMessageContentManager.packageContent("abc")).toBe(
    '{"source":"client","type":"ClientChatMessage","message":"abc"}',
  );
});

test.each([
  ["no JSON", "hello", undefined],
  ["no object", '["hello"]', undefined],
  ["nothing", "null", undefined],
  ["no text", '{"message":5}', undefined],
  ["an object without a text", '{"type":"ClientChatMessage"}', undefined],
  ["nothing but blanks", '{"message":" "}', undefined],
])("%s holds %3$s", (_, content, text) => {
  expect(KVMessageContentManager.parseContent(content)).toBe(text);
});
