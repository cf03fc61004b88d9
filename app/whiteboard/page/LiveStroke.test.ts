import { expect, test } from "vitest";
import { whiteboardLimits } from "../../../protocol/whiteboardLimits";
import type { Stroke } from "../board/Paint";
import { writePaintStream } from "../board/paintStream";
import { LiveStroke } from "./LiveStroke";

test("the service takes each part of a long stroke, even if the page stood still for seconds", () => {
  const canvas = new Proxy({}, { get: () => () => {} }) as CanvasRenderingContext2D;
  const strokes: Stroke[] = [];
  const corner = { x: 799.9, y: 449.9 };
  const pen = { kind: "line", color: "FF0000", width: 3 } as const;
  const live = new LiveStroke(canvas, { width: 800, height: 450 }, pen, corner, (stroke) => strokes.push(stroke));
  const draw = (points: number) => live.move(Array.from({ length: points }, () => corner));
  let most = 0;
  for (; strokes.length === 0; most += 1) draw(1);
  draw(most - 1);
  // Then the browser reports at once all that a pen has done meanwhile.
  draw(1000);
  live.end();
  const sizes = strokes.map((stroke) => writePaintStream(stroke).length);
  expect(Math.max(...sizes)).toBeLessThan(whiteboardLimits.largestPaint);
});
