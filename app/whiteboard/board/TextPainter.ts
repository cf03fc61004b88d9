import type { Drawing, Writing } from "./Paint";
import { WBLogger } from "./WBLogger";
import { boardHeight, boardWidth, isSameSize, type Point, type Size } from "./WBUtil";
import { parseTextHtml, type Words, wrapText } from "./writings";

/** A text on a drawing area, in pixels. */
export interface TextBox extends Point, Size {
  readonly lines: readonly string[];
  readonly color: string;
  readonly size: number;
}

const inset = 5;
const lineHeight = 1.25;
const smallest: Size = { width: 60, height: 20 };

const read = new WeakMap<Writing, Words | "unreadable">();

/** The words of a text drawing, or undefined if it cannot be read. */
export function wordsOf({ content, uid, paintId }: Drawing): Words | undefined {
  const writing = content as Writing;
  let words = read.get(writing);
  if (!words) {
    try {
      words = parseTextHtml(writing.text);
    } catch (error) {
      WBLogger.log(`The text ${paintId} of ${uid} is passed over: ${error}`);
      words = "unreadable";
    }
    read.set(writing, words);
  }
  return words === "unreadable" ? undefined : words;
}

/** Needs a canvas to measure texts in the font that is drawn. */
export class TextPainter {
  private readonly fontFamily = getComputedStyle(document.documentElement).fontFamily;
  private readonly boxes = new WeakMap<Drawing, { readonly box: TextBox | undefined; readonly area: Size }>();

  constructor(private readonly canvas: CanvasRenderingContext2D) {}

  /** Each text is measured only once for a size of the drawing area. */
  boxOf(drawing: Drawing, area: Size, isOwn: boolean): TextBox | undefined {
    const known = this.boxes.get(drawing);
    if (known && isSameSize(known.area, area)) return known.box;
    const box = this.measure(drawing, area, isOwn);
    this.boxes.set(drawing, { box, area });
    return box;
  }

  private measure(drawing: Drawing, area: Size, isOwn: boolean): TextBox | undefined {
    const words = wordsOf(drawing);
    const [x = 0, y = 0] = drawing.content.matrix.slice(6, 8);
    const place = { x: Math.round((x * area.width) / boardWidth), y: Math.round((y * area.height) / boardHeight) };
    if (!words || !Number.isFinite(place.x + place.y)) return undefined;
    const scale = isOwn ? area.width / boardWidth : area.height / boardHeight;
    const size = Math.max(1, Math.round(words.size * scale));
    this.canvas.font = `${size}px ${this.fontFamily}`;
    const measure = (line: string) => this.canvas.measureText(line).width;
    // Lines below the board are left out. The second limit is for texts that start far above it.
    const below = Math.min(Math.max(0, area.height - place.y), 2 * area.height);
    const visible = Math.ceil(below / (size * lineHeight));
    const lines = wrapText(words.text, measure, area.width - place.x - inset, visible);
    const widest = Math.max(0, ...lines.map(measure));
    const width = widest < 40 ? smallest.width : widest + 20;
    const height = Math.max(smallest.height, Math.ceil(lines.length * size * lineHeight));
    return { ...place, width, height, lines, size, color: words.color };
  }

  draw({ x, y, lines, color, size }: TextBox): void {
    this.canvas.font = `${size}px ${this.fontFamily}`;
    this.canvas.fillStyle = color;
    this.canvas.textBaseline = "middle";
    for (const [index, line] of lines.entries()) {
      this.canvas.fillText(line, x + inset, y + (index + 0.5) * size * lineHeight);
    }
  }
}
