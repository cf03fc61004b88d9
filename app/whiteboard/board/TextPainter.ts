import { type Drawing, isWriting, type Writing } from "./Paint";
import { WBLogger } from "./WBLogger";
import { boardHeight, boardWidth, type Point, type Size } from "./WBUtil";
import { parseTextHtml, type Words, wrapText } from "./writings";

/** A text on a drawing area, in pixels. */
export interface TextBox extends Point, Size {
  readonly lines: readonly string[];
  readonly color: string;
  readonly size: number;
}

/**
 * In UTF-16 units: what a page shows of each member's texts. Nobody could read more, and browsers would need seconds for
 * it. Each text counts some letters more, since thousands of tiny ones take as long.
 */
const mostLetters = 50_000;
const lettersOfText = 100;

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
  /** For the last size of the drawing area. */
  private readonly known = new WeakMap<Drawing, { readonly box: TextBox | undefined; readonly area: Size }>();

  constructor(private readonly canvas: CanvasRenderingContext2D) {}

  /** The texts among a page's drawings. Those after their author's limit are left out. */
  textsOf(drawings: readonly Drawing[], area: Size, ownUid: string): { drawing: Drawing; box: TextBox }[] {
    const letters = new Map<string, number>();
    return drawings.flatMap((drawing) => {
      const before = letters.get(drawing.uid) ?? 0;
      if (!isWriting(drawing.content) || before > mostLetters) return [];
      let known = this.known.get(drawing);
      if (known?.area.width !== area.width || known.area.height !== area.height) {
        known = { box: this.boxOf(drawing, area, drawing.uid === ownUid), area };
        this.known.set(drawing, known);
      }
      const { box } = known;
      if (!box) return [];
      letters.set(drawing.uid, before + lettersOfText + box.lines.join("").length);
      return { drawing, box };
    });
  }

  boxOf(drawing: Drawing, area: Size, isOwn: boolean): TextBox | undefined {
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
