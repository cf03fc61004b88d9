/**
 * The minimum pause between two turns of the wheel, in milliseconds. Touchpads keep sending events after each swipe.
 */
const rest = 200;

/** Turns one page per turn of the wheel. By default, the browser would scroll a little and snap back. */
export function turnByWheel(scroller: HTMLElement, axis: "x" | "y"): () => void {
  let restsAt = 0;
  const turn = (event: WheelEvent) => {
    // Pages side by side react to both wheel directions.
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
