import type { Stroke } from "../board/Paint";
import { inPieces, strokeOf } from "../board/strokes";
import { type Point, type Size, WBUtil } from "../board/WBUtil";
import type { Gesture } from "./followHand";

/**
 * A longer stroke is sent in parts. After much drawing, the service makes each part wait, the longer the larger the last one
 * was. The user's other requests wait behind it, even when he mutes himself.
 */
const mostPoints = 1000;

interface Pen {
  readonly kind: "line" | "rectangle";
  readonly color: string;
  readonly width: number;
}

/** The line or rectangle that the user is drawing. Drawn directly on its own canvas, for speed. */
export class LiveStroke implements Gesture {
  private points: Point[];

  constructor(
    private readonly canvas: CanvasRenderingContext2D,
    private readonly area: Size,
    private readonly pen: Pen,
    first: Point,
    /** Called with the finished stroke, or with each of its parts. */
    private readonly finish: (stroke: Stroke) => void,
  ) {
    this.points = [first];
    canvas.lineCap = "round";
    canvas.lineJoin = pen.kind === "line" ? "round" : "miter";
    canvas.strokeStyle = `#${pen.color}`;
    canvas.lineWidth = pen.width;
  }

  move(seen: readonly Point[]): void {
    const { canvas, area, pen } = this;
    const points = seen.filter(({ x }) => x >= 0 && x <= area.width);
    const [first, last, before] = [this.points[0], points.at(-1), this.points.at(-1)];
    if (!first || !last || !before) return;
    canvas.beginPath();
    if (pen.kind === "line") {
      this.points.push(...points);
      canvas.moveTo(before.x, before.y);
      for (const { x, y } of points) canvas.lineTo(x, y);
    } else {
      this.points = [first, last];
      canvas.clearRect(0, 0, area.width, area.height);
      canvas.rect(first.x, first.y, last.x - first.x, last.y - first.y);
    }
    canvas.stroke();
    if (this.points.length < mostPoints) return;
    this.end();
    this.points = [last];
  }

  end(): void {
    const { area, pen, points } = this;
    const onBoard = points.map((point) => WBUtil.toBoard(point, area));
    if (points.length > 1)
      for (const part of inPieces(onBoard, mostPoints)) this.finish(strokeOf(part, pen.kind, pen, area));
    this.cancel();
  }

  cancel(): void {
    const { canvas, area } = this;
    canvas.clearRect(0, 0, area.width, area.height);
  }
}
