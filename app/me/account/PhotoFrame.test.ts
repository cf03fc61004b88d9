/*
 * Checks the square that a photo frame shows, case by case. Each row gives a photo's size, a
 * change to the fresh frame and the four edges expected afterwards, as fractions of the photo.
 */
import { expect, test } from "vitest";
import { PhotoFrame } from "./PhotoFrame";

/**
 * Counted in frame sides, so far that the photo's edge decides where the frame stops. On the 5000
 * by 500 photo the middle would go from 0.5 to 1.4, and stops at 0.95.
 */
const farOff = 9;

test.each<[string, [number, number], (frame: PhotoFrame) => void, [number, number, number, number]]>([
  ["a square photo is shown whole", [1000, 1000], () => {}, [0, 0, 1, 1]],
  ["a landscape photo shows its middle", [2000, 1000], () => {}, [0.25, 0, 0.75, 1]],
  [
    "a portrait photo, moved down, shows its top",
    [1000, 4000],
    (frame) => frame.moveBy({ x: 0, y: farOff }),
    [0, 0, 1, 0.25],
  ],
  [
    "a panorama, moved left, shows its right end",
    [5000, 500],
    (frame) => frame.moveBy({ x: -farOff, y: 0 }),
    [0.9, 0, 1, 1],
  ],
  ["zooms around the centre", [1000, 1000], (frame) => frame.zoomBy(2), [0.25, 0.25, 0.75, 0.75]],
  [
    "zooms around a corner, which stays in place",
    [1000, 1000],
    (frame) => frame.zoomBy(2, { x: -0.5, y: 0.5 }),
    [0, 0.5, 0.5, 1],
  ],
  ["zooms by a factor of 2 at most", [1000, 1000], (frame) => frame.zoomBy(10), [0.25, 0.25, 0.75, 0.75]],
  [
    "still fills the frame after zooming out in a corner",
    [2000, 1000],
    (frame) => {
      frame.zoomBy(2);
      frame.moveBy({ x: farOff, y: farOff });
      // The zoom would fall to 0.2 and is held at 1. The middle, at 0.125 and 0.25 in the corner,
      // must then return to 0.25 and 0.5.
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
