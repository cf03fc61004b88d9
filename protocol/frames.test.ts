import { expect, test } from "vitest";
import { decodeAnswerOrEvent, decodeCall, encodeFrame, FrameError } from "./frames";

const bytes = Uint8Array.from({ length: 20_000 }, (_, index) => index % 256);

test("a request's bytes survive the call", () => {
  const call = { id: 7, ch: "portix_service", m: "send", a: { mRequestData: bytes, text: "名字 ✓" } };
  expect(decodeCall(encodeFrame(call))).toEqual(call);
});

test.each([
  ["an answer", { id: 7, r: null }],
  ["an answer with nested bytes", { id: 7, r: { list: [{ bytes }], text: "名字 ✓" } }],
  ["an error", { id: 7, e: { code: "missing", message: "No such method" } }],
  ["a room's event", { n: 42, ch: "portix_chatto_event", d: { broadcastName: "x" } }],
  ["another event", { ch: "media", d: {} }],
])("%s is read as it was written", (_, frame) => {
  expect(decodeAnswerOrEvent(encodeFrame(frame))).toEqual(frame);
});

test.each(["", "{", "null", "[]", "7", '{"id":-1,"ch":"a","m":"b"}', '{"id":1,"ch":"a"}', '{"id":1,"ch":"a","m":{}}'])(
  "%j is not a call",
  (text) => expect(() => decodeCall(text)).toThrow(FrameError),
);

test("a frame with invalid Base64 is refused", () => {
  expect(() => decodeCall('{"id":1,"ch":"a","m":"b","a":{"mRequestData":{"b64":"%"}}}')).toThrow(FrameError);
});
