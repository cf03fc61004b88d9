/** How long a wheel rests between two pushes, in milliseconds. A touchpad runs on by itself after each. */
const rest = 200;

/** Turns one page at each push of the wheel. Left to itself, a browser moves the page a little and lets it snap back. */
export function turnByWheel(scroller: HTMLElement, axis: "x" | "y"): () => void {
  let restsAt = 0;
  const turn = (event: WheelEvent) => {
    // A row of pages is turned by either movement.
    const push = event.deltaY || (axis === "x" ? event.deltaX : 0);
    if (event.ctrlKey || push === 0) return;
    event.preventDefault();
    const isPush = event.timeStamp > restsAt;
    restsAt = event.timeStamp + rest;
    if (!isPush) return;
    const { scrollLeft, scrollTop, clientWidth, clientHeight } = scroller;
    const [at, step] = axis === "x" ? [scrollLeft, clientWidth] : [scrollTop, clientHeight];
    const start = (Math.round(at / step) + Math.sign(push)) * step;
    scroller.scrollTo({ [axis === "x" ? "left" : "top"]: start, behavior: "smooth" });
  };
  scroller.addEventListener("wheel", turn, { passive: false });
  return () => scroller.removeEventListener("wheel", turn);
}
