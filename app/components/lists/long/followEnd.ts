const stillness = globalThis.matchMedia?.("(prefers-reduced-motion: reduce)");

/** The part of the way that each frame takes, so that the end is reached in about 300 ms. */
const pace = 0.25;

/** Frames at the end after which the movement stops. Until then, the content may still grow. */
const calm = 3;

/** Scrolls smoothly to the end, or jumps there from more than a screen away. Stops when the user scrolls. */
export function scrollToEnd(scroller: HTMLElement): () => void {
  let request = 0;
  let atEnd = 0;
  const step = () => {
    const { scrollTop, scrollHeight, clientHeight } = scroller;
    const way = scrollHeight - clientHeight - scrollTop;
    scroller.scrollTop += stillness?.matches || way > clientHeight ? way : Math.ceil(way * pace);
    atEnd = way < 1 ? atEnd + 1 : 0;
    if (atEnd < calm) request = requestAnimationFrame(step);
    else stop();
  };
  const stop = () => {
    cancelAnimationFrame(request);
    for (const event of ["wheel", "touchstart", "keydown"]) scroller.removeEventListener(event, stop);
  };
  for (const event of ["wheel", "touchstart", "keydown"]) scroller.addEventListener(event, stop, { passive: true });
  step();
  return stop;
}

const isAtEnd = ({ scrollTop, scrollHeight, clientHeight }: HTMLElement) => scrollTop + clientHeight > scrollHeight - 4;

/** Keeps a scroller at its end when its content grows or it gets lower. The returned function ends this. */
export function followEnd(scroller: HTMLElement, content: Element): () => void {
  // Unknown until the rows are measured, which is when the observer is called first.
  let follows: boolean | undefined;
  let { scrollTop, clientHeight } = scroller;
  let stop = () => {};
  const onScroll = () => {
    // Growing content moves the end away, too, so only scrolling up counts as leaving it.
    if (isAtEnd(scroller)) follows = true;
    else if (scroller.scrollTop < scrollTop) follows = false;
    scrollTop = scroller.scrollTop;
  };
  const resizes = new ResizeObserver(() => {
    const isLower = scroller.clientHeight < clientHeight;
    clientHeight = scroller.clientHeight;
    follows ??= isAtEnd(scroller);
    if (!follows || isAtEnd(scroller)) return;
    stop();
    if (isLower) scroller.scrollTop = scroller.scrollHeight;
    else stop = scrollToEnd(scroller);
  });
  scroller.addEventListener("scroll", onScroll, { passive: true });
  resizes.observe(scroller);
  resizes.observe(content);
  return () => {
    stop();
    resizes.disconnect();
    scroller.removeEventListener("scroll", onScroll);
  };
}
