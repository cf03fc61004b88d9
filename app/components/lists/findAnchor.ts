interface Change<Row> {
  /** What holds the drawn rows of before. */
  list: Element;
  scroller: Element;
  before: readonly Row[];
  after: readonly Row[];
  keyOf: (row: Row) => string;
  growsUpwards: boolean;
}

/** The row by which a list keeps its place. */
export interface Anchor {
  index: number;
  /** How far below the scroller's upper edge it stood. */
  top: number;
  /** How many rows more than before stand above it; fewer give a minus. */
  newAbove: number;
}

/** The topmost row in sight that is still there after a change. Whoever stands at the very beginning needs none. */
export function findAnchor<Row>(change: Change<Row>): Anchor | undefined {
  const { list, scroller, before, after, keyOf, growsUpwards } = change;
  const edge = scroller.getBoundingClientRect().top;
  for (const drawn of list.querySelectorAll<HTMLElement>("[data-index]")) {
    const { top, bottom } = drawn.getBoundingClientRect();
    if (bottom <= edge) continue;
    const index = Number(drawn.dataset.index);
    if (index === 0 && top > edge - 1 && !growsUpwards) return undefined;
    const row = before[index];
    const key = row && keyOf(row);
    const now = after.findIndex((row) => keyOf(row) === key);
    if (now >= 0) return { index: now, top: top - edge, newAbove: now - index };
  }
  return undefined;
}
