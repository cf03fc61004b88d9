/** One outline of a received drawing, and how it is painted. */
export interface Shape {
  readonly path: string;
  readonly color: string;
  readonly isFilled: boolean;
  readonly width: number;
  /** The width is one of the screen, and not of the board. */
  readonly isWidthFixed: boolean;
}

/** A stroke as this app writes it. To build a document for each would take ten times as long as to draw it. */
const plain =
  /^<svg><g fill="none" stroke="(#[\da-f]{6})" stroke-width="(\d+\.\d+)" transform="matrix\(none\)"><path d="([^"<&]+)"\/><\/g><\/svg>$/i;

/**
 * Takes a received SVG document apart into plain data. Throws when it is none that the board can draw. Documents of
 * other clients may hold several groups: with fewer than three only the last one counts.
 */
export function parseSvg(text: string): Shape[] {
  const [, color, stroke, line] = plain.exec(text) ?? [];
  if (color && stroke && line) return [shapeOf(line, { color, isFilled: false, width: Number(stroke) })];
  const svg = new DOMParser().parseFromString(text, "image/svg+xml");
  if (svg.querySelector("parsererror")) throw new Error("This is no SVG document");
  const groups = [...svg.querySelectorAll("g")];
  const filled = groups.filter(({ children }) => [...children].some(({ localName }) => localName === "path"));
  const isTag = groups.length >= 3;
  const paths = [...svg.querySelectorAll("path")];
  const shapes: Shape[] = [];
  // What a group does not say is as in the one before.
  let paint = { color: "#000000", isFilled: false, width: 0 };
  for (const [index, group] of (isTag ? filled : filled.slice(-1)).entries()) {
    const path = paths[index]?.getAttribute("d");
    if (!path) break;
    paint = { ...paint, ...paintOf(group) };
    shapes.push(shapeOf(path, paint, isTag));
  }
  return shapes;
}

function shapeOf(path: string, paint: Omit<Shape, "path" | "isWidthFixed">, isTag = false): Shape {
  return { ...paint, path, isWidthFixed: isTag || Math.trunc(paint.width) === 1 };
}

function paintOf(group: Element) {
  const [fill, stroke, width] = ["fill", "stroke", "stroke-width"].map((name) => group.getAttribute(name) ?? "none");
  return {
    ...(fill !== "none" && stroke === "none" && { color: colorOf(fill), isFilled: true }),
    ...(stroke !== "none" && { color: colorOf(stroke), isFilled: false }),
    ...(width !== "none" && { width: numberOf(width) }),
  };
}

export function colorOf(text = ""): string {
  const [, digits] = /^#?([\da-f]{6})$/i.exec(text.trim()) ?? [];
  if (!digits) throw new Error(`This is no colour: ${text.slice(0, 20)}`);
  return `#${digits}`;
}

export function numberOf(text = ""): number {
  const number = Number.parseFloat(text);
  if (!Number.isFinite(number) || number < 0) throw new Error(`This is no size: ${text.slice(0, 20)}`);
  return number;
}
