import { expect, test } from "vitest";
import { whiteboardLimits } from "../../../protocol/whiteboardLimits";
import type { Stroke } from "../board/Paint";
import { writePaintStream } from "../board/paintStream";
import { pointsOf } from "../board/strokes";
import { boardHeight, boardWidth } from "../board/WBUtil";
import { LiveStroke } from "./LiveStroke";

test("a long stroke is sent in parts without a gap, even if the page stood still for a minute", () => {
  const canvas = new Proxy({}, { get: () => () => {} }) as CanvasRenderingContext2D;
  const strokes: Stroke[] = [];
  const pen = { kind: "line", color: "FF0000", width: 3 } as const;
  const drawn = Array.from({ length: 20_000 }, (_, place) => ({ x: 8000 + (place % 7), y: 4000 + (place % 400) }));
  const [first, ...others] = drawn as [(typeof drawn)[0]];
  const area = { width: boardWidth, height: boardHeight };
  const live = new LiveStroke(canvas, area, pen, first, (stroke) => strokes.push(stroke));
  for (const point of others.slice(0, 5000)) live.move([point]);
  // Then the browser reports at once all that the pen has done meanwhile.
  live.move(others.slice(5000));
  live.end();
  const parts = strokes.map(({ svg }) => pointsOf(svg.split('d="')[1] ?? ""));
  expect(parts.flatMap((points, index) => (index === 0 ? points : points.slice(1)))).toEqual(drawn);
  expect(parts.slice(1).map(([start]) => start)).toEqual(parts.slice(0, -1).map((points) => points.at(-1)));
  const sizes = strokes.map((stroke) => writePaintStream(stroke).length);
  expect(Math.max(...sizes)).toBeLessThan(whiteboardLimits.largestPaint / 2);
});
