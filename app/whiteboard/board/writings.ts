import { type Drawing, isWriting, type Writing } from "./Paint";
import { colorOf, numberOf } from "./SvgParser";
import type { Point } from "./WBUtil";

/** The content of a text's markup. */
export interface Words {
  readonly text: string;
  /** In board units. */
  readonly size: number;
  readonly color: string;
}

/**
 * In characters, with their markup: a page shows so much of each member's texts. Nobody could read more, and browsers would
 * need seconds for it. Thousands of tiny texts take as long, so a short one counts as much as `shortestText`.
 */
const mostText = 50_000;
const shortestText = 100;

const lengthOf = ({ content }: Drawing) => (isWriting(content) ? Math.max(shortestText, content.text.length) : 0);

/** The texts among a page's drawings. Those after their author's limit are left out, on each board the same. */
export function textsIn(drawings: readonly Drawing[]): Drawing[] {
  const written = new Map<string, number>();
  return drawings.filter((drawing) => {
    const before = written.get(drawing.uid) ?? 0;
    written.set(drawing.uid, before + lengthOf(drawing));
    return isWriting(drawing.content) && before <= mostText;
  });
}

/** Whether the page would show another text of this member. */
export function hasRoomForText(drawings: readonly Drawing[], uid: string): boolean {
  const own = drawings.filter((drawing) => drawing.uid === uid);
  return own.reduce((written, drawing) => written + lengthOf(drawing), 0) <= mostText;
}

/** Place and size are in board units. */
export function writingOf(text: string, at: Point, { size, color }: { size: number; color: string }): Writing {
  const escaped = text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
  return {
    text: `<span style="font-size:${Math.trunc(size)}px;color:#${color}">${escaped}</span>`,
    matrix: [1, 0, 0, 0, 1, 0, at.x, at.y, 1],
  };
}

/**
 * Apps write one element, and a line break for each line. Thousands of nested elements would block the parser for
 * seconds.
 */
const mostElements = 100;

/** Firefox has it from version 125 on. Before, only surrogate pairs stay whole. */
const letters = "Segmenter" in Intl ? new Intl.Segmenter() : undefined;

/** Turns received markup into plain text. Throws if the board cannot show it. */
export function parseTextHtml(markup: string): Words {
  const unbroken = markup.replace(/<br\b[^<>]*>/gi, "\n");
  const elements = unbroken.match(/<[a-z]/gi) ?? [];
  if (elements.length > mostElements) throw new Error("This is no text");
  const span = new DOMParser().parseFromString(unbroken, "text/html").body.firstElementChild;
  if (!span) throw new Error("This is no text");
  const parts = (span.getAttribute("style") ?? "").split(";").filter((part) => part.trim() !== "");
  const [size, color] =
    parts.length < 2 ? ["16", "ff0000"] : [parts[0], parts.at(-1)].map((part) => part?.split(":").at(-1));
  return { text: span.textContent, size: numberOf(size), color: colorOf(color) };
}

/** Breaks lines that are too wide, between any two letters. */
export function wrapText(text: string, measure: (line: string) => number, room: number, mostLines: number): string[] {
  const lines: string[] = [];
  for (const whole of text.split("\n")) {
    let rest = whole;
    do {
      if (lines.length >= mostLines) return lines;
      const end = lengthWithin(room, rest, measure);
      lines.push(rest.slice(0, end));
      rest = rest.slice(end);
    } while (rest);
  }
  return lines;
}

/**
 * In UTF-16 units. Accents without letters have no width, so all of them would fit into one line, and browsers would need
 * minutes to measure it.
 */
const longestLine = 500;

/**
 * How much of the text fits into `width`, but at least its first letter. Measuring a long text as a whole, or letter by
 * letter, would block the board for seconds.
 */
function lengthWithin(width: number, text: string, measure: (line: string) => number): number {
  const isWithin = (length: number) => length <= longestLine && measure(text.slice(0, length)) <= width;
  let [within, beyond] = [0, 16];
  while (beyond <= text.length && isWithin(beyond)) [within, beyond] = [beyond, beyond * 2];
  beyond = Math.min(beyond, text.length + 1);
  while (beyond - within > 1) {
    const middle = Math.floor((within + beyond) / 2);
    if (isWithin(middle)) within = middle;
    else beyond = middle;
  }
  if (within === text.length) return within;
  // A letter can consist of many code units, but hardly of more than 32. The rest of a long text would take time.
  const next = letters?.segment(text.slice(0, within + 32)).containing(within);
  if (next) return next.index || next.segment.length;
  const [first = ""] = text;
  const isCut = (text.codePointAt(within - 1) ?? 0) > 0xffff;
  return Math.max(first.length, isCut ? within - 1 : within);
}
