import { RowPlaces } from "./RowPlaces";

/** Pixels beyond both edges that are drawn at once, and those that must be there at least. */
const drawnAhead = 500;
const neededAhead = 200;

/** Milliseconds without a step after which a scroller stands still. */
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
  /** How far its top lies above the scroller's edge. */
  above: number;
}

/**
 * Keeps the rows of a long list where they are in sight, whatever becomes of those above: some come, some go, and all get
 * their true heights only when they are drawn. It happens before the browser paints, so nobody sees a row jump.
 */
export class RowsInScroller {
  readonly places = new RowPlaces();
  growsUpwards = false;
  private elements: Elements | undefined;
  private width = 0;
  /** How much of the list can be seen at a time. */
  private sight = 0;
  /** The row that keeps its place. */
  private anchor: Anchor | undefined;
  /**
   * How much lower the rows stand than they should. To set the place of a scroller in the middle of a flick stops it on
   * some phones: until it ends, the rows move instead.
   */
  private drift = 0;
  private isMoving = false;
  /** Where the scroller stood when it was last looked at. */
  private seen = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** The rows are now these. */
  take(keys: readonly string[]): void {
    const { places, anchor } = this;
    let shift = 0;
    if (anchor) {
      // One that has gone leaves its place to the next.
      const left = new Set(keys);
      const from = places.indexOf(anchor.key) ?? 0;
      const at = places.keys.findIndex((key, index) => index >= from && left.has(key));
      const key = places.keys[at];
      this.anchor =
        key === undefined ? undefined : { key, above: anchor.above - places.topOf(at) + places.topOf(from) };
      shift = key === undefined ? 0 : keys.indexOf(key) - at;
    }
    places.take(keys, shift);
    // What came may be higher than all that can be scrolled.
    if (shift !== 0) this.isMoving = false;
    // Rows that come into sight are drawn with the others, and not only after these.
    if (this.sight > 0) this.drawAround(this.anchor ? this.heightOf(this.anchor) : 0);
  }

  /** Puts a row to the upper edge, or as near as the list can scroll. */
  hold(index: number): void {
    const key = this.places.keys[index];
    this.isMoving = false;
    this.seen = this.elements?.scroller.scrollTop ?? 0;
    this.anchor = key === undefined ? undefined : { key, above: 0 };
  }

  /**
   * Puts everything to its place. Tells whether other rows are to be drawn, after which it wants to be called again.
   * All that the browser has to reckon out is read first: asking again after a change takes it as long as drawing does.
   */
  arrange(): boolean {
    const { places, elements } = this;
    // Nothing has a height on a page that is not shown.
    if (!elements || elements.scroller.clientHeight === 0) return false;
    const { scroller, space, drawn } = elements;
    this.followStep(scroller);
    this.sight = scroller.clientHeight;
    if (space.clientWidth !== this.width) places.forget();
    this.width = space.clientWidth;
    const listTop = topWithin(scroller, space);
    let at = scroller.scrollTop;
    // The first row that stands there, which may not yet be the first that is wanted.
    const first = Number(drawn.firstElementChild?.ariaPosInSet) - 1;
    places.measure(
      first,
      [...drawn.children].map((row) => row.getBoundingClientRect().height),
    );

    if (!this.isMoving) this.drift = 0;
    this.write();
    // A list that got too low takes its scroller along.
    if (at + this.sight > listTop + places.height + this.drift) at = scroller.scrollTop;
    const way = this.anchor ? listTop + this.drift + this.heightOf(this.anchor) - at : 0;
    if (this.isMoving) {
      this.drift -= way;
      this.write();
    } else if (Math.abs(way) >= 0.5) {
      scroller.scrollTop += way;
    }
    // It may not have gone so far.
    if (Math.abs(way) >= 0.5) at = scroller.scrollTop;

    this.seen = at;
    const from = at - listTop - this.drift;
    if (this.drawAround(from)) return true;
    this.anchorAt(from);
    return false;
  }

  /** Goes with the scroller until the answer is called. `redraw` draws at once. */
  follow(elements: Elements, redraw: () => void): () => void {
    const { scroller, space, drawn } = elements;
    this.elements = elements;
    this.seen = scroller.scrollTop;
    // The browser would keep what is in sight in its place a second time.
    scroller.style.overflowAnchor = "none";
    const rest = () => {
      this.isMoving = false;
      // Whoever has come to the top means the first row.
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

  /** Somebody may have scrolled of whom no event has told yet: his step is not to be undone. */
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

  /** Sees to it that the rows from a height on are drawn. Tells whether that changes anything. */
  private drawAround(from: number): boolean {
    const { places } = this;
    const to = from + this.sight;
    if (places.covers(from - neededAhead, to + neededAhead)) return false;
    places.drawBetween(from - drawnAhead, to + drawnAhead);
    return true;
  }

  /** Whoever stands at the very beginning sees what comes there, if the list does not grow upwards. */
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

/** How far below the beginning of a scroller's content an element stands, however that is moved by a pull. */
function topWithin(scroller: HTMLElement, element: HTMLElement): number {
  let top = 0;
  let at: Element | null = element;
  while (at instanceof HTMLElement && at !== scroller && scroller.contains(at)) {
    top += at.offsetTop;
    at = at.offsetParent;
  }
  return at === scroller ? top : top - scroller.offsetTop - scroller.clientTop;
}
