import { expect, test } from "vitest";
import { readSignal } from "./Signal";

const sdp = { type: "offer", sdp: "v=0" };

test("a signal is read as it was sent", () => {
  const offer = { gen: "a", wish: true, back: false, sdp };
  expect(readSignal(offer)).toEqual(offer);
});

test.each([
  null,
  "offer",
  { wish: true },
  { gen: 1, wish: true },
  { gen: "a" },
  { gen: "a", wish: true, sdp: "v=0" },
  { gen: "a", wish: true, sdp: { ...sdp, type: "rollback" } },
  { gen: "a", wish: true, sdp: { type: "offer" } },
  { gen: "a", wish: true, sdp: { ...sdp, sdp: "v=0\r\nm=audio\r\nm=video\r\nm=video\r\n" } },
])("%j is not a signal", (data) => {
  expect(readSignal(data)).toBeUndefined();
});
