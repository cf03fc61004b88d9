import { autorun } from "mobx";
import { frame, toFrame } from "./frame";
import { type Axis, ListDrag, listAround } from "./ListDrag";
import { isZoomed } from "./zoom";

/** In pixels. Shorter movements are ignored, because fingers tremble. */
const slack = 5;

/**
 * Corrects scrolling where browsers get it wrong. In a turned frame they look for lists along the window's axes, and in
 * full screen a swipe that scrolls no list reloads or leaves the app.
 */
export function followFingers(root: HTMLElement): void {
  let signs = new AbortController();
  const attend = () => {
    signs.abort();
    signs = new AbortController();
    if (frame.turned || document.fullscreenElement) follow(root, signs.signal);
  };
  autorun(attend);
  document.addEventListener("fullscreenchange", attend);
}

function follow(root: HTMLElement, signal: AbortSignal): void {
  let last: { x: number; y: number } | undefined;
  /** Unknown until the finger has moved. */
  let axis: Axis | undefined;
  let list: HTMLElement | undefined;
  /** The last list that was scrolled. It may still glide. */
  let drag: ListDrag | undefined;

  const onStart = ({ touches: [touch, second] }: TouchEvent) => {
    drag?.hold();
    // The browser moves a zoomed page itself.
    last = touch && !second && !isZoomed() ? toFrame(touch.clientX, touch.clientY) : undefined;
    axis = undefined;
  };

  const onMove = (event: TouchEvent) => {
    const { target, timeStamp } = event;
    const [touch] = event.touches;
    // Sliders and text fields handle the finger themselves.
    if (!last || !touch || !(target instanceof Element) || target.matches("input, textarea, [data-follows-finger]"))
      return;
    const point = toFrame(touch.clientX, touch.clientY);
    const way = { x: point.x - last.x, y: point.y - last.y };
    if (!axis && Math.hypot(way.x, way.y) < slack) return;
    last = point;
    // A list that is pulled beyond its end has handled this movement already.
    if (event.defaultPrevented) return;
    if (!axis) {
      axis = Math.abs(way.x) > Math.abs(way.y) ? "x" : "y";
      list = listAround(target, axis, way[axis]);
    }
    if (list && !frame.turned) return;
    event.preventDefault();
    if (!list) return;
    if (drag?.list !== list || drag.axis !== axis) {
      drag?.release(timeStamp);
      drag = new ListDrag(list, axis);
    }
    drag.move(way[axis], timeStamp);
  };

  const onEnd = ({ timeStamp }: TouchEvent) => drag?.release(timeStamp);

  root.addEventListener("touchstart", onStart, { signal, passive: true });
  root.addEventListener("touchmove", onMove, { signal, passive: false });
  root.addEventListener("touchend", onEnd, { signal });
  root.addEventListener("touchcancel", onEnd, { signal });
}
