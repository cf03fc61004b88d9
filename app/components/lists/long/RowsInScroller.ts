import { RowPlaces } from "./RowPlaces";

/** Pixels beyond both edges: how many are drawn at once, and how many must be drawn at least. */
const drawnAhead = 500;
const neededAhead = 200;

/** Milliseconds without a scroll event after which scrolling has ended. */
const pause = 150;

interface Elements {
  scroller: HTMLElement;
  /** As high as all rows. */
  space: HTMLElement;
  /** Holds the drawn rows. */
  drawn: HTMLElement;
}

interface Anchor {
  key: string;
  /** How far its top lies above the scroller's upper edge. */
  above: number;
}

/**
 * Keeps the visible rows of a long list in place while rows above are added, removed or measured. It corrects the
 * position before the browser paints, so no row jumps.
 */
export class RowsInScroller {
  readonly places = new RowPlaces();
  growsUpwards = false;
  private elements: Elements | undefined;
  private width = 0;
  /** The visible height. */
  private sight = 0;
  /** The row that keeps its place. */
  private anchor: Anchor | undefined;
  /**
   * How many pixels too low the rows are. On some phones, setting the scroll offset stops a flick, so the rows are
   * moved instead until the flick ends.
   */
  private drift = 0;
  private isMoving = false;
  /** The last known scroll offset. */
  private seen = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** Replaces the rows. */
  take(keys: readonly string[]): void {
    const { places, anchor } = this;
    let shift = 0;
    if (anchor) {
      // If the anchor was removed, the next remaining row replaces it.
      const left = new Set(keys);
      const from = places.indexOf(anchor.key) ?? 0;
      const at = places.keys.findIndex((key, index) => index >= from && left.has(key));
      const key = places.keys[at];
      this.anchor =
        key === undefined ? undefined : { key, above: anchor.above - places.topOf(at) + places.topOf(from) };
      shift = key === undefined ? 0 : keys.indexOf(key) - at;
    }
    places.take(keys, shift);
    // The new rows may be higher than the whole scroll range.
    if (shift !== 0) this.isMoving = false;
    // New visible rows are drawn in the same render, not in a second one.
    if (this.sight > 0) this.drawAround(this.anchor ? this.heightOf(this.anchor) : 0);
  }

  /** Scrolls a row to the upper edge, or as near as the list can scroll. */
  hold(index: number): void {
    const key = this.places.keys[index];
    this.isMoving = false;
    this.seen = this.elements?.scroller.scrollTop ?? 0;
    this.anchor = key === undefined ? undefined : { key, above: 0 };
  }

  /**
   * Corrects all positions. Answers true if other rows must be drawn; then it must be called again afterwards. It reads
   * sizes before it writes, because reading after a change forces a slow layout.
   */
  arrange(): boolean {
    const { places, elements } = this;
    // On a hidden page, nothing has a height.
    if (!elements || elements.scroller.clientHeight === 0) return false;
    const { scroller, space, drawn } = elements;
    this.followStep(scroller);
    this.sight = scroller.clientHeight;
    if (space.clientWidth !== this.width) places.forget();
    this.width = space.clientWidth;
    const listTop = topWithin(scroller, space);
    let at = scroller.scrollTop;
    // The first row in the document. `places.start` may already be another one.
    const first = Number(drawn.firstElementChild?.ariaPosInSet) - 1;
    places.measure(
      first,
      [...drawn.children].map((row) => row.getBoundingClientRect().height),
    );

    if (!this.isMoving) this.drift = 0;
    this.write();
    // When the list gets too short, the browser changes the scroll offset.
    if (at + this.sight > listTop + places.height + this.drift) at = scroller.scrollTop;
    const way = this.anchor ? listTop + this.drift + this.heightOf(this.anchor) - at : 0;
    if (this.isMoving) {
      this.drift -= way;
      this.write();
    } else if (Math.abs(way) >= 0.5) {
      scroller.scrollTop += way;
    }
    // The scroller may have stopped at its end.
    if (Math.abs(way) >= 0.5) at = scroller.scrollTop;

    this.seen = at;
    const from = at - listTop - this.drift;
    if (this.drawAround(from)) return true;
    this.anchorAt(from);
    return false;
  }

  /** Follows the scroller until the returned function is called. `redraw` draws at once. */
  follow(elements: Elements, redraw: () => void): () => void {
    const { scroller, space, drawn } = elements;
    this.elements = elements;
    this.seen = scroller.scrollTop;
    // Otherwise the browser would correct the position a second time.
    scroller.style.overflowAnchor = "none";
    const rest = () => {
      this.isMoving = false;
      // At the top, the user expects the first row.
      if (scroller.scrollTop <= 0 && this.drift !== 0) this.anchorAt(0);
      if (this.arrange()) redraw();
    };
    const onScroll = () => {
      this.followStep(scroller);
      if (this.isMoving) {
        clearTimeout(this.timer);
        this.timer = setTimeout(rest, pause);
      }
      this.anchorAt(scroller.scrollTop - topWithin(scroller, space) - this.drift);
      if (this.arrange()) redraw();
    };
    const resizes = new ResizeObserver(() => {
      // Drawing now would change what is being observed.
      if (this.arrange()) requestAnimationFrame(redraw);
    });
    scroller.addEventListener("scroll", onScroll, { passive: true });
    resizes.observe(scroller);
    resizes.observe(drawn);
    return () => {
      clearTimeout(this.timer);
      scroller.removeEventListener("scroll", onScroll);
      resizes.disconnect();
    };
  }

  /** The user may have scrolled before the event arrives. His movement must not be undone. */
  private followStep(scroller: HTMLElement): void {
    const step = scroller.scrollTop - this.seen;
    if (Math.abs(step) < 1) return;
    this.isMoving = true;
    this.seen = scroller.scrollTop;
    if (this.anchor) this.anchor.above += step;
  }

  private heightOf({ key, above }: Anchor): number {
    return this.places.topOf(this.places.indexOf(key) ?? 0) + above;
  }

  /** Makes sure that the rows from this height on are drawn. Answers whether that changes the drawn range. */
  private drawAround(from: number): boolean {
    const { places } = this;
    const to = from + this.sight;
    if (places.covers(from - neededAhead, to + neededAhead)) return false;
    places.drawBetween(from - drawnAhead, to + drawnAhead);
    return true;
  }

  /** At its very start, a list has no anchor and shows the rows that are added there, unless it grows upwards. */
  private anchorAt(from: number): void {
    const { places } = this;
    const index = places.rowAt(from);
    const key = places.keys[index];
    const isAtStart = from < 1 && !this.growsUpwards;
    this.anchor = key === undefined || isAtStart ? undefined : { key, above: from - places.topOf(index) };
  }

  private write(): void {
    const { places, elements, drift } = this;
    if (!elements) return;
    elements.space.style.height = `${places.height + drift}px`;
    elements.drawn.style.top = `${places.topOf(places.start) + drift}px`;
  }
}

/** The distance from the start of the scroller's content to an element, without the shift by a pull. */
function topWithin(scroller: HTMLElement, element: HTMLElement): number {
  let top = 0;
  let at: Element | null = element;
  while (at instanceof HTMLElement && at !== scroller && scroller.contains(at)) {
    top += at.offsetTop;
    at = at.offsetParent;
  }
  return at === scroller ? top : top - scroller.offsetTop - scroller.clientTop;
}
