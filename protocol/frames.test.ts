import { expect, test } from "vitest";
import { decodeAnswerOrEvent, decodeCall, encodeFrame, FrameError } from "./frames";

test("bytes survive a frame, however deep they stand and however many they are", () => {
  const bytes = Uint8Array.from({ length: 20_000 }, (_, index) => index % 256);
  const call = { id: 7, ch: "portix_service", m: "send", a: { list: [{ bytes }], text: "名字 ✓" } };
  expect(decodeCall(encodeFrame(call))).toEqual(call);
});

test.each([
  ["an answer", { id: 7, r: null }],
  ["a refusal", { id: 7, e: { code: "missing", message: "No such method" } }],
  ["a room's event", { n: 42, ch: "portix_chatto_event", d: { broadcastName: "x" } }],
  ["another event", { ch: "media", d: {} }],
])("%s is read as it was written", (_, frame) => {
  expect(decodeAnswerOrEvent(encodeFrame(frame))).toEqual(frame);
});

test.each(["", "{", "null", "[]", "7", '{"id":-1,"ch":"a","m":"b"}', '{"id":1,"ch":"a"}', '{"id":1,"ch":"a","m":{}}'])(
  "%j is no call",
  (text) => expect(() => decodeCall(text)).toThrow(FrameError),
);

test("bytes that are no Base64 make the frame unreadable", () => {
  expect(() => decodeCall('{"id":1,"ch":"a","m":"b","a":{"b64":"%"}}')).toThrow(FrameError);
});
