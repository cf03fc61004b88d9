import { expect, test } from "vitest";
import { asMessage, ContentType, contentToSend, MessageState } from "./messages";

test("a received message", () => {
  const message = asMessage({
    uuid: "a1",
    sender: { id: 5, type: "User" },
    target: { id: 7, type: "ChatRoom" },
    timestamp: 1767600000000,
    state: 3,
    appExtra: null,
    chatContent: { dataType: 5, content: "hello", user: { id: 6 } },
  });
  expect(message).toEqual({
    uuid: "a1",
    sender: { id: "5", type: "User" },
    target: { id: "7", type: "ChatRoom" },
    timestamp: 1767600000000,
    state: MessageState.Archived,
    chatContent: { dataType: ContentType.Signal, content: "hello", user: { id: "6", type: "" } },
  });
});

test.each([2, 10000, 9999, -1])("a content of the unknown kind %d is left out of its message", (dataType) => {
  expect(asMessage({ uuid: "a1", chatContent: { dataType } })).toEqual({ uuid: "a1" });
});

test("a value of another kind makes the whole message unreadable", () => {
  expect(() => asMessage({ uuid: 5 })).toThrow("A text belongs");
});

test.each([
  [
    { dataType: 0, text: "hello" },
    { dataType: 0, text: "hello" },
  ],
  [
    { dataType: 1, URL: "/temp/a.png", width: 640 },
    { dataType: 1, URL: "file:///temp/a.png" },
  ],
  [
    { dataType: 4, URL: "https://example.org/a", width: 640, height: 360 },
    { dataType: 4, URL: "https://example.org/a", height: 360 },
  ],
  [
    { dataType: 10001, data: Uint8Array.of(1) },
    { dataType: 10001, data: Uint8Array.of(1) },
  ],
])("the received content %j is sent on as %j", (received, sent) => {
  const { chatContent } = asMessage({ chatContent: received });
  expect(chatContent && contentToSend(chatContent)).toEqual(sent);
});
