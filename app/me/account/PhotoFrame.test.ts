import { expect, test } from "vitest";
import { PhotoFrame } from "./PhotoFrame";

const farOff = 9;

test.each<[string, [number, number], (frame: PhotoFrame) => void, [number, number, number, number]]>([
  ["a square as it comes", [1000, 1000], () => {}, [0, 0, 1, 1]],
  ["a photo on its side: its middle", [2000, 1000], () => {}, [0.25, 0, 0.75, 1]],
  [
    "an upright one, pulled down: its upper end",
    [1000, 4000],
    (frame) => frame.moveBy({ x: 0, y: farOff }),
    [0, 0, 1, 0.25],
  ],
  [
    "a panorama, pushed to the left: its right end",
    [5000, 500],
    (frame) => frame.moveBy({ x: -farOff, y: 0 }),
    [0.9, 0, 1, 1],
  ],
  ["enlarged around its middle", [1000, 1000], (frame) => frame.zoomBy(2), [0.25, 0.25, 0.75, 0.75]],
  [
    "enlarged around a corner, which stays",
    [1000, 1000],
    (frame) => frame.zoomBy(2, { x: -0.5, y: 0.5 }),
    [0, 0.5, 0.5, 1],
  ],
  ["no more than twice as large", [1000, 1000], (frame) => frame.zoomBy(10), [0.25, 0.25, 0.75, 0.75]],
  [
    "made small again in a corner: the frame stays full",
    [2000, 1000],
    (frame) => {
      frame.zoomBy(2);
      frame.moveBy({ x: farOff, y: farOff });
      frame.zoomBy(0.1);
    },
    [0, 0, 0.5, 1],
  ],
])("%s", (_, [width, height], change, [left, top, right, bottom]) => {
  const frame = new PhotoFrame(width, height);
  change(frame);
  const { area } = frame;
  for (const [edge, place] of Object.entries({ left, top, right, bottom })) {
    expect(area[edge as keyof typeof area]).toBeCloseTo(place);
  }
});
