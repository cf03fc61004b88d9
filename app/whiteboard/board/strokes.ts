import type { Stroke } from "./Paint";
import { boardWidth, type Point, type Size } from "./WBUtil";

const identity = [1, 0, 0, 0, 1, 0, 0, 0, 1];

interface Pen {
  /** Six hexadecimal digits. */
  readonly color: string;
  /** In pixels of the drawing area. */
  readonly width: number;
}

/** A line through all points, or the rectangle between the first and the last. Points are in board units. */
export function strokeOf(points: readonly Point[], kind: "line" | "rectangle", pen: Pen, area: Size): Stroke {
  const corners = kind === "line" ? points : cornersOf(points);
  const path = corners.map(({ x, y }, index) => `${index === 0 ? "M" : "L"}${x.toFixed(1)},${y.toFixed(1)}`).join(" ");
  const width = decimal((pen.width * boardWidth) / area.width);
  return {
    svg: `<svg><g fill="none" stroke="#${pen.color}" stroke-width="${width}" transform="matrix(none)"><path d="${path}"/></g></svg>`,
    matrix: identity,
  };
}

function cornersOf(points: readonly Point[]): Point[] {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return [];
  return [first, { x: last.x, y: first.y }, last, { x: first.x, y: last.y }, first];
}

/** Other clients expect a decimal point in every number. */
export const decimal = (number: number) => (Number.isInteger(number) ? number.toFixed(1) : String(number));

/** Cuts a line into pieces. Each starts at the last point of the one before. */
export function inPieces<Item>(points: readonly Item[], longest: number): Item[][] {
  const pieces = [points.slice(0, longest + 1)];
  for (let start = longest; start < points.length - 1; start += longest)
    pieces.push(points.slice(start, start + longest + 1));
  return pieces;
}

/** The points of a path that this app wrote. */
export function pointsOf(path: string): Point[] {
  // Also matches numbers without a comma: otherwise, a long row of digits would be searched again from each of them.
  const numbers = path.matchAll(/(-?[\d.]+)(?:,(-?[\d.]+))?/g);
  return [...numbers].flatMap(([, x, y]) => (y === undefined ? [] : { x: Number(x), y: Number(y) }));
}

export function isRectangle(path: string): boolean {
  // Most lines have more points, so they need no further check.
  if (path.split(" ", 6).length !== 5) return false;
  const [a, b, c, d, e] = pointsOf(path);
  if (!a || !b || !c || !d || !e) return false;
  return a.x === e.x && a.y === e.y && b.x === c.x && b.y === a.y && d.x === a.x && d.y === c.y;
}

export interface Bounds {
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;
}

export const everywhere: Bounds = { left: -Infinity, right: Infinity, top: -Infinity, bottom: Infinity };

/** The box around all points, widened by `edge` on each side. */
export function boundsAround(points: readonly Point[], edge: number): Bounds {
  const xs = points.map(({ x }) => x);
  const ys = points.map(({ y }) => y);
  return {
    left: Math.min(...xs) - edge,
    right: Math.max(...xs) + edge,
    top: Math.min(...ys) - edge,
    bottom: Math.max(...ys) + edge,
  };
}

export const doTouch = (one: Bounds, other: Bounds) =>
  one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom;

/** Whether the eraser hits a stroke's bounding box, widened by half of `reach` (board units) on each side. */
export function isHit(points: readonly Point[], { x, y }: Point, reach: number): boolean {
  const { left, right, top, bottom } = boundsAround(points, reach / 2);
  return x >= left && x < right && y >= top && y < bottom;
}

/** How far a line passes from this point, in board units. */
export function distanceOf(points: readonly Point[], { x, y }: Point): number {
  let nearest = Number.POSITIVE_INFINITY;
  for (const [index, end] of points.entries()) {
    const { x: left, y: top } = points[index - 1] ?? end;
    const [width, height] = [end.x - left, end.y - top];
    // Where on the way from the start (0) to the end (1) the line is nearest.
    const part = ((x - left) * width + (y - top) * height) / (width ** 2 + height ** 2 || 1);
    const way = Math.min(1, Math.max(0, part));
    nearest = Math.min(nearest, Math.hypot(left + way * width - x, top + way * height - y));
  }
  return nearest;
}
