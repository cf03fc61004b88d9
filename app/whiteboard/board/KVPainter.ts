import { boundsOf, drawStroke, isArea } from "./KVSvgPainter";
import { type Drawing, isWriting } from "./Paint";
import { doTouch } from "./strokes";
import type { Size } from "./WBUtil";

export type Tool = "eraser" | "text" | "rectangle" | "pencil";

type Layer = "lines" | "rectangles" | "received";

/** From bottom to top: what the chosen tool draws is on top. */
const layers: Record<Tool, readonly Layer[]> = {
  pencil: ["rectangles", "received", "lines"],
  rectangle: ["lines", "received", "rectangles"],
  eraser: ["lines", "rectangles", "received"],
  text: ["lines", "rectangles", "received"],
};

/** The strokes among the drawings, from bottom to top. */
export function inLayers(drawings: readonly Drawing[], tool: Tool, ownUid: string): Drawing[] {
  const found: Record<Layer, Drawing[]> = { lines: [], rectangles: [], received: [] };
  for (const drawing of drawings) {
    if (isWriting(drawing.content)) continue;
    if (drawing.uid !== ownUid) found.received.push(drawing);
    else found[isArea(drawing) ? "rectangles" : "lines"].push(drawing);
  }
  return layers[tool].flatMap((layer) => found[layer]);
}

export const contextOf = (canvas: HTMLCanvasElement) => canvas.getContext("2d") as CanvasRenderingContext2D;

/** Clears a canvas and fits it to its drawing area and the screen's pixel ratio. */
export function prepareCanvas(canvas: HTMLCanvasElement, { width, height }: Size, sharpness: number) {
  canvas.width = Math.round(width * sharpness);
  canvas.height = Math.round(height * sharpness);
  const context = contextOf(canvas);
  context.setTransform(canvas.width / width, 0, 0, canvas.height / height, 0, 0);
  return context;
}

/** So many strokes come in one frame when a class draws. After a break, there may be thousands: comparing takes longer. */
const mostLate = 20;

/** Draws the finished strokes of a page on their own canvas. */
export class KVPainter {
  private drawn: readonly Drawing[] = [];
  private size = "";
  private context: CanvasRenderingContext2D | undefined;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly ownUid: string,
  ) {}

  /**
   * Adds a new stroke to the picture if nothing above touches it. After any other change, everything is drawn again. When a
   * class draws at once, pages would do nothing else: many strokes arrive late, and the user's own lines are on top.
   */
  paint(strokes: readonly Drawing[], area: Size): void {
    const { drawn, ownUid } = this;
    const added: Drawing[] = [];
    let kept = 0;
    let isUnder = false;
    for (const stroke of strokes) {
      if (stroke === drawn[kept]) {
        kept += 1;
        isUnder ||= added.length > mostLate || added.some((one) => doTouch(boundsOf(one), boundsOf(stroke)));
      } else added.push(stroke);
    }
    const size = `${area.width} ${area.height} ${devicePixelRatio}`;
    const isLonger = this.size === size && kept === drawn.length && !isUnder;
    if (!isLonger || !this.context) this.context = prepareCanvas(this.canvas, area, devicePixelRatio);
    for (const stroke of isLonger ? added : strokes) drawStroke(this.context, stroke, area, stroke.uid === ownUid);
    this.drawn = strokes;
    this.size = size;
  }
}
