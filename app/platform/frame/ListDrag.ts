export type Axis = "x" | "y";

const sides = {
  x: {
    place: "scrollLeft",
    shown: "clientWidth",
    whole: "scrollWidth",
    size: "offsetWidth",
    overflow: "overflowX",
    edge: "left",
  },
  y: {
    place: "scrollTop",
    shown: "clientHeight",
    whole: "scrollHeight",
    size: "offsetHeight",
    overflow: "overflowY",
    edge: "top",
  },
} as const;

/** Milliseconds in which a list glides about two thirds of its way. */
const glideTime = { list: 325, page: 100 };
/** In pixels per millisecond. A swipe of this speed turns the page, however short it is. */
const throwSpeed = 0.15;
/** In milliseconds. If the finger rests longer before it lifts, the list does not glide on. */
const rest = 60;

/** The nearest list around an element that can still scroll in the finger's direction. */
export function listAround(element: Element, axis: Axis, way: number): HTMLElement | undefined {
  const { place, shown, whole, overflow } = sides[axis];
  for (let list: Element | null = element; list; list = list.parentElement) {
    if (!(list instanceof HTMLElement) || !/auto|scroll/.test(getComputedStyle(list)[overflow])) continue;
    const room = way > 0 ? list[place] : list[whole] - list[shown] - list[place];
    if (room >= 1) return list;
  }
  return undefined;
}

/** Scrolls a list as browsers do: it glides on after the finger lifts, and snaps to whole pages or whole rows. */
export class ListDrag {
  private readonly side: (typeof sides)[Axis];
  /** The distance between two snap positions, in a list that snaps. */
  private readonly pitch: number | undefined;
  private place = 0;
  private speed = 0;
  private movedAt = 0;
  private nextStep = 0;

  constructor(
    readonly list: HTMLElement,
    readonly axis: Axis,
  ) {
    this.side = sides[axis];
    const [first] = list.children;
    if (first instanceof HTMLElement && getComputedStyle(list).scrollSnapType !== "none") {
      this.pitch = first[this.side.size];
    }
    this.hold();
  }

  hold(): void {
    cancelAnimationFrame(this.nextStep);
    this.place = this.list[this.side.place];
    this.speed = 0;
    // Otherwise the browser snaps the page back at each step.
    this.list.style.scrollSnapType = "none";
  }

  move(way: number, time: number): void {
    this.speed = (this.speed - way / Math.max(1, time - this.movedAt)) / 2;
    this.movedAt = time;
    this.moveTo(this.place - way);
  }

  release(time: number): void {
    if (time - this.movedAt > rest) this.speed = 0;
    const from = this.place;
    const isPage = this.pitch === this.list[this.side.shown];
    const end = this.within(isPage ? this.nextPage() : this.snapped(from + this.speed * glideTime.list));
    const duration = isPage ? glideTime.page : glideTime.list;
    const begin = performance.now();
    const step = (now: number) => {
      const left = (end - from) * Math.exp((begin - now) / duration);
      if (Math.abs(left) >= 1) {
        this.moveTo(end - left);
        this.nextStep = requestAnimationFrame(step);
      } else {
        this.moveTo(end);
        this.list.style.scrollSnapType = "";
      }
    };
    step(begin);
  }

  private nextPage(): number {
    const size = this.list[this.side.shown];
    const push = Math.abs(this.speed) < throwSpeed ? 0 : Math.sign(this.speed) / 2;
    return Math.round(this.place / size + push) * size;
  }

  private snapped(place: number): number {
    return this.pitch ? Math.round(place / this.pitch) * this.pitch : place;
  }

  private within(place: number): number {
    const { list, side } = this;
    return Math.min(list[side.whole] - list[side.shown], Math.max(0, place));
  }

  private moveTo(place: number): void {
    this.place = this.within(place);
    this.list.scrollTo({ [this.side.edge]: this.place, behavior: "instant" });
  }
}
