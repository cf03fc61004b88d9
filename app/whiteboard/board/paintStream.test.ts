import { expect, test } from "vitest";
import type { Content } from "./Paint";
import { readPaintStream, writePaintStream } from "./paintStream";
import { strokeOf } from "./strokes";
import { writingOf } from "./writings";

const area = { width: 375, height: 211 };
const red = { color: "FF0000", width: 1 };
const corners = [
  { x: 10, y: 20 },
  { x: 20.04, y: 30 },
  { x: 30, y: 40 },
];

/** The type's name, a zero byte, and the record. Parts are bytes in hexadecimal, or plain text. */
function stream(name: string, ...record: string[]): Uint8Array {
  const parts = record.map((part) =>
    /^([\da-f]{2} ?)+$/.test(part) ? Buffer.from(part.replaceAll(" ", ""), "hex") : Buffer.from(part),
  );
  return new Uint8Array(Buffer.concat([Buffer.from(`broadcast.WhiteboardDrawing${name}\0`), ...parts]));
}

const one = "00 00 80 3f";
const nothing = "00 00 00 00";
const begin = ["0a 26 0a 24", one, nothing, nothing, nothing, one, nothing];

const svg = (path: string) =>
  `<svg><g fill="none" stroke="#FF0000" stroke-width="21.845333333333333" transform="matrix(none)"><path d="${path}"/></g></svg>`;
const path = "M10.0,20.0 L20.0,30.0 L30.0,40.0";
const rectangle = "M10.0,20.0 L30.0,20.0 L30.0,40.0 L10.0,40.0 L10.0,20.0";
const span = `<span style="font-size:349px;color:#FF0000">a&lt;b &amp; c</span>`;

test.each<[string, Content, Uint8Array]>([
  [
    "a line",
    strokeOf(corners, "line", red, area),
    stream("Svg", ...begin, nothing, nothing, one, "12 96 01", svg(path)),
  ],
  [
    "a rectangle",
    strokeOf(corners, "rectangle", red, area),
    stream("Svg", ...begin, nothing, nothing, one, "12 ac 01", svg(rectangle)),
  ],
  [
    "a text",
    writingOf("a<b & c", { x: 2, y: 1 }, { size: 349.5, color: "FF0000" }),
    stream("Text", ...begin, "00 00 00 40", one, one, "12 41", span),
  ],
  [
    "a removal",
    { removes: { uid: "123456755012345678", pageId: 2, paintId: 300, timeStamp: 5 } },
    stream("Remove", "08 05 10 ce be 88 dd bb e8 a6 db 01 18 02 20 ac 02"),
  ],
])("%s is written as exactly these bytes, and read back unchanged", (_, content, bytes) => {
  expect(Buffer.from(writePaintStream(content)).toString("latin1")).toBe(Buffer.from(bytes).toString("latin1"));
  expect(readPaintStream(bytes)).toEqual(content);
});

test("an unknown kind of drawing is ignored, and a broken record throws", () => {
  expect(readPaintStream(stream("Video", "0a 00"))).toBeUndefined();
  expect(readPaintStream(new Uint8Array([1, 2, 3]))).toBeUndefined();
  expect(() => readPaintStream(stream("Svg", "0a ff"))).toThrow();
});
