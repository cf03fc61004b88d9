import type { Drawing, Stroke } from "./Paint";
import { parseSvg, type Shape } from "./SvgParser";
import { type Bounds, boundsAround, everywhere, inPieces, isRectangle, pointsOf } from "./strokes";
import { WBLogger } from "./WBLogger";
import { boardHeight, boardWidth, isSameSize, type Point, type Size } from "./WBUtil";

interface Outline extends Shape {
  /** The path in pieces. */
  readonly board: readonly Path2D[];
  /** Whether it was drawn as a rectangle. A closed circle is not one. */
  readonly isArea: boolean;
  /** The pieces, cached for the last size of the drawing area. */
  placed?: { readonly paths: readonly Path2D[]; readonly area: Size };
  /** Cached when it is first needed. */
  bounds?: Bounds;
  /** Cached when the eraser is first used. */
  points?: readonly Point[];
}

/** Each document is parsed only once, even if that fails. */
const read = new WeakMap<Stroke, readonly Outline[]>();

export function outlinesOf({ content, uid, paintId }: Drawing): readonly Outline[] {
  const stroke = content as Stroke;
  const known = read.get(stroke);
  if (known) return known;
  let outlines: Outline[] = [];
  try {
    outlines = parseSvg(stroke.svg).map((shape) => ({
      ...shape,
      board: piecesOf(shape).map((path) => new Path2D(path)),
      isArea: isRectangle(shape.path),
    }));
  } catch (error) {
    WBLogger.log(`The drawing ${paintId} of ${uid} is passed over: ${error}`);
  }
  read.set(stroke, outlines);
  return outlines;
}

/** The way in which this app writes lines. Browsers also read others, whose points `pointsOf` would not find. */
const written = /^M-?\d+(\.\d+)?,-?\d+(\.\d+)?( L-?\d+(\.\d+)?,-?\d+(\.\d+)?)*$/;

const isLine = ({ path, isFilled }: Shape) => !isFilled && written.test(path);

/** In points. */
const longestPiece = 100;

/** Where somebody shades an area, browsers draw a long line ten times faster in pieces. */
function piecesOf(shape: Shape): string[] {
  const { path } = shape;
  if (!isLine(shape)) return [path];
  return inPieces(path.slice(1).split(" L"), longestPiece).map((points) => `M${points.join(" L")}`);
}

/** The points of a stroke that this app wrote. */
export function pointsIn(drawing: Drawing): readonly Point[] {
  const [outline] = outlinesOf(drawing);
  if (!outline) return [];
  outline.points ??= pointsOf(outline.path);
  return outline.points;
}

/** In board units: about two pixels on a phone. Lines are at least one pixel wide, and have smooth edges. */
const edge = 30;

/** The part of the board in which a stroke lies. Only known for lines as this app writes them. */
export function boundsOf(drawing: Drawing): Bounds {
  const [outline, ...others] = outlinesOf(drawing);
  if (!outline || others.length > 0) return everywhere;
  const isKnown = () => isLine(outline) && !outline.isWidthFixed && drawing.content.matrix.slice(6, 8).join() === "0,0";
  outline.bounds ??= isKnown() ? boundsAround(pointsOf(outline.path), outline.width + edge) : everywhere;
  return outline.bounds;
}

export const isArea = (drawing: Drawing) => outlinesOf(drawing)[0]?.isArea === true;

/** Draws a stroke on a drawing area of the given size. Ignores strokes that cannot be read. */
export function drawStroke(canvas: CanvasRenderingContext2D, drawing: Drawing, area: Size, isOwn: boolean): void {
  // The author sees his line as thick as he drew it, even if the board is stretched.
  const scale = isOwn ? area.width / boardWidth : area.height / boardHeight;
  canvas.lineCap = "round";
  canvas.lineJoin = "round";
  for (const outline of outlinesOf(drawing)) {
    const paths = placed(outline, drawing.content.matrix, area);
    // Thin lines from a desktop would be invisible on a phone.
    canvas.lineWidth = Math.max(1, outline.isWidthFixed ? outline.width : outline.width * scale);
    canvas.strokeStyle = canvas.fillStyle = outline.color;
    for (const path of paths) {
      if (outline.isFilled) canvas.fill(path);
      else canvas.stroke(path);
    }
  }
}

function placed(outline: Outline, matrix: readonly number[], area: Size): readonly Path2D[] {
  if (!outline.placed || !isSameSize(outline.placed.area, area))
    outline.placed = { paths: outline.board.map((path) => place(path, matrix, area)), area };
  return outline.placed.paths;
}

/** The path is in pixels if the matrix moves it or is missing, otherwise in board units. */
function place(path: Path2D, matrix: readonly number[], { width, height }: Size): Path2D {
  const [x = 0, y = 0] = matrix.slice(6);
  if (matrix.length <= 6) return path;
  if (!Number.isFinite(x + y)) return new Path2D();
  const [scaleX, scaleY] = [width / boardWidth, height / boardHeight];
  const move = new DOMMatrix().translate(x * scaleX, y * scaleY);
  const placed = new Path2D();
  placed.addPath(path, Math.trunc(x) === 0 && Math.trunc(y) === 0 ? move.scale(scaleX, scaleY) : move);
  return placed;
}
