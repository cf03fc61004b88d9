/** One outline of a received drawing, and its style. */
export interface Shape {
  readonly path: string;
  readonly color: string;
  readonly isFilled: boolean;
  readonly width: number;
  /** The width is in screen pixels, not in board units. */
  readonly isWidthFixed: boolean;
}

/** A stroke as this app writes it. Parsing it as a document would take ten times as long as drawing it. */
const plain =
  /^<svg><g fill="none" stroke="(#[\da-f]{6})" stroke-width="(\d+\.\d+)" transform="matrix\(none\)"><path d="([^"<&]+)"\/><\/g><\/svg>$/i;

/**
 * Parses a received SVG document. Throws if the board cannot draw it. Documents of other clients may hold several
 * groups: if there are fewer than three, only the last one counts. With more, their widths are in screen pixels.
 */
export function parseSvg(text: string): Shape[] {
  const [, color, stroke, line] = plain.exec(text) ?? [];
  if (color && stroke && line) return [shapeOf(line, { color, isFilled: false, width: Number(stroke) })];
  if (isBomb(text)) throw new Error("This is no drawing");
  const svg = new DOMParser().parseFromString(text, "image/svg+xml");
  if (svg.querySelector("parsererror")) throw new Error("This is no SVG document");
  const groups = [...svg.querySelectorAll("g")];
  const filled = groups.filter(({ children }) => [...children].some(({ localName }) => localName === "path"));
  const hasManyGroups = groups.length >= 3;
  const paths = [...svg.querySelectorAll("path")];
  const shapes: Shape[] = [];
  // A group inherits missing attributes from the group before it.
  let paint = { color: "#000000", isFilled: false, width: 0 };
  for (const [index, group] of (hasManyGroups ? filled : filled.slice(-1)).entries()) {
    const path = paths[index]?.getAttribute("d");
    if (!path) break;
    paint = { ...paint, ...paintOf(group) };
    shapes.push(shapeOf(path, paint, hasManyGroups));
  }
  return shapes;
}

/** Drawings declare one or two. With thousands in nested groups, the parser is busy for many seconds. */
const mostNamespaces = 10;

/** With declared entities or attributes, a short document can fill the memory: the parser writes them out each time. */
function isBomb(text: string): boolean {
  return /<!(ENTITY|ATTLIST)/.test(text) || text.split("xmlns").length - 1 > mostNamespaces;
}

function shapeOf(path: string, paint: Omit<Shape, "path" | "isWidthFixed">, hasManyGroups = false): Shape {
  return { ...paint, path, isWidthFixed: hasManyGroups || Math.trunc(paint.width) === 1 };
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
