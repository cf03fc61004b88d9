import { isArea, outlinesOf } from "../board/KVSvgPainter";
import { type Drawing, isWriting, type Stroke, type Writing } from "../board/Paint";
import { decimal, pointsOf, strokeOf } from "../board/strokes";
import { wordsOf } from "../board/TextPainter";
import { boardHeight, boardWidth, type Point } from "../board/WBUtil";
import { writingOf } from "../board/writings";

/** The formats in which the phone saves drawings. Lengths are in board units, flags are strings. */

const board = { width: boardWidth, height: boardHeight };

interface PointInfo {
  point: string;
  lineWidth: number;
  lineColor: string;
  timestamp: number;
  /** "1" is a line, "2" a rectangle. */
  type: string;
}

interface WBTextInfo {
  uid: string;
  text: string;
  fontSize: number;
  color: string;
  postion: string;
  timestamp: number;
  pageId: number;
  paintId: number;
}

interface WBDeleteItem {
  uid: string;
  pageId: number;
  paintId: number;
  timestamp: number;
  /** Each one is a `PointInfo` as text. */
  items: string[];
}

const placeText = ({ x, y }: Point) => `${decimal(x)},${decimal(y)}`;

/** Each point of a stroke as its own text. */
export function pointTexts(drawing: Drawing): string[] {
  const [outline] = outlinesOf(drawing);
  if (!outline) return [];
  const points = pointsOf(outline.path);
  const isRectangle = isArea(drawing);
  const look = { lineWidth: outline.width, lineColor: outline.color.slice(1), timestamp: drawing.timeStamp };
  const kept = isRectangle ? [points[0], points[2]] : points;
  return kept.map((point) =>
    JSON.stringify({ point: placeText(point as Point), ...look, type: isRectangle ? "2" : "1" } satisfies PointInfo),
  );
}

/** Returns an empty list if the text cannot be read. */
export function textRecord(drawing: Drawing): string[] {
  const words = wordsOf(drawing);
  if (!words) return [];
  const { uid, pageId, paintId, timeStamp, content } = drawing;
  const [x = 0, y = 0] = content.matrix.slice(6);
  const unused = {
    textId: 0,
    width: 0,
    height: 0,
    showBorder: "false",
    isRemoved: "false",
    isUndo: "false",
    matrix: "",
  };
  const { text, size: fontSize, color } = words;
  const look = { text, fontSize, color: color.slice(1), postion: placeText({ x, y }) };
  const record = { uid, ...look, timestamp: timeStamp, pageId, paintId } satisfies WBTextInfo;
  return [JSON.stringify({ ...record, ...unused })];
}

/** A drawing with its ids. */
export function undoRecord(drawing: Drawing, index: number): string[] {
  if (isWriting(drawing.content)) return textRecord(drawing);
  const { uid, pageId, paintId, timeStamp: timestamp } = drawing;
  const items = pointTexts(drawing);
  return [JSON.stringify({ uid, pageId, paintId, index, timestamp, items, isRemoved: "false" })];
}

export function readUndoRecord(text: string): Drawing | undefined {
  const record = JSON.parse(text) as (WBTextInfo | WBDeleteItem) & { isRemoved: string };
  if (record.isRemoved !== "false") return undefined;
  const { uid, pageId, paintId, timestamp: timeStamp } = record;
  const content = "text" in record ? readText(record) : readPoints(record.items);
  return content && { uid, pageId, paintId, timeStamp, content };
}

export function readText({ text, postion, fontSize: size, color }: WBTextInfo): Writing {
  return writingOf(text, readPlace(postion), { size, color });
}

export function readPoints(texts: readonly string[]): Stroke | undefined {
  const infos = texts.map((text) => JSON.parse(text) as PointInfo);
  const [first] = infos;
  if (!first) return undefined;
  const { type, lineColor: color, lineWidth: width } = first;
  const points = infos.map(({ point }) => readPlace(point));
  return strokeOf(points, type === "1" ? "line" : "rectangle", { color, width }, board);
}

function readPlace(text: string): Point {
  const [x = Number.NaN, y = Number.NaN] = text.split(",").map(Number);
  if (!Number.isFinite(x + y)) throw new Error(`This is no place: ${text}`);
  return { x, y };
}
