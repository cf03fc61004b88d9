/** How long a wheel rests between two pushes, in milliseconds. A touchpad runs on by itself after each. */
const rest = 200;

/** Turns one page at each push of the wheel. Left to itself, a browser moves the page a little and lets it snap back. */
export function turnByWheel(scroller: HTMLElement): () => void {
  let restsAt = 0;
  const turn = (event: WheelEvent) => {
    if (event.ctrlKey || event.deltaY === 0) return;
    event.preventDefault();
    const isPush = event.timeStamp > restsAt;
    restsAt = event.timeStamp + rest;
    if (!isPush) return;
    const { scrollTop, clientHeight } = scroller;
    const page = Math.round(scrollTop / clientHeight) + Math.sign(event.deltaY);
    scroller.scrollTo({ top: page * clientHeight, behavior: "smooth" });
  };
  scroller.addEventListener("wheel", turn, { passive: false });
  return () => scroller.removeEventListener("wheel", turn);
}
