import { toFrame } from "../../../platform/frame/frame";

interface Pulls {
  /** How far the list is pulled beyond its upper end; negative for its lower end. */
  onPull: (distance: number) => void;
  onRelease: () => void;
  /** Page Up was pressed at the upper end, or Page Down at the lower end. */
  onKey: (way: "up" | "down") => void;
}

/** The list moves less than the finger, as if on a spring. */
const resistance = 0.5;
/** In milliseconds. A wheel has no release event, so a pause counts as one. */
const wheelPause = 160;

/**
 * Reports how far a finger or a mouse wheel pulls a list beyond its ends, and the keys that ask for the same. The
 * returned function ends this.
 */
export function followPulls(list: HTMLElement, { onPull, onRelease, onKey }: Pulls): () => void {
  const isAtStart = () => list.scrollTop <= 0;
  const isAtEnd = () => list.scrollTop + list.clientHeight >= list.scrollHeight - 1;
  let pulled = 0;
  const pullTo = (distance: number) => {
    pulled = distance;
    onPull(distance);
  };
  const release = () => {
    if (pulled === 0) return;
    pulled = 0;
    onRelease();
  };

  let last: number | undefined;
  const heightOf = ({ touches: [touch] }: TouchEvent) => (touch ? toFrame(touch.clientX, touch.clientY).y : 0);
  const onTouchStart = (event: TouchEvent) => {
    last = event.touches.length === 1 ? heightOf(event) : undefined;
  };
  const onTouchMove = (event: TouchEvent) => {
    if (last === undefined) return;
    const height = heightOf(event);
    const way = (height - last) * resistance;
    last = height;
    const beyond = pulled + way;
    const goesOn = pulled !== 0 && Math.sign(beyond) === Math.sign(pulled);
    if (!goesOn && !(way > 0 && isAtStart()) && !(way < 0 && isAtEnd())) {
      if (pulled !== 0) pullTo(0);
      return;
    }
    // Otherwise the browser would scroll or reload the page.
    if (event.cancelable) event.preventDefault();
    pullTo(beyond);
  };

  let wheelTimer: ReturnType<typeof setTimeout> | undefined;
  let wheelScrolls = false;
  const onWheel = (event: WheelEvent) => {
    const beyond = (event.deltaY < 0 && isAtStart()) || (event.deltaY > 0 && isAtEnd());
    // Ignores the wheel's momentum after it has scrolled the list to its end.
    wheelScrolls ||= !beyond;
    if (!wheelScrolls) pullTo(pulled - event.deltaY * 0.3);
    clearTimeout(wheelTimer);
    wheelTimer = setTimeout(() => {
      wheelScrolls = false;
      release();
    }, wheelPause);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, repeat } = event;
    const way = key === "PageUp" && isAtStart() ? "up" : key === "PageDown" && isAtEnd() ? "down" : undefined;
    // A key that is held down stops at the end.
    if (!way || repeat) return;
    // Otherwise the key would also scroll through the new rows.
    event.preventDefault();
    onKey(way);
  };

  list.addEventListener("touchstart", onTouchStart, { passive: true });
  list.addEventListener("touchmove", onTouchMove, { passive: false });
  list.addEventListener("touchend", release);
  list.addEventListener("touchcancel", release);
  list.addEventListener("wheel", onWheel, { passive: true });
  list.addEventListener("keydown", onKeyDown);
  return () => {
    clearTimeout(wheelTimer);
    list.removeEventListener("touchstart", onTouchStart);
    list.removeEventListener("touchmove", onTouchMove);
    list.removeEventListener("touchend", release);
    list.removeEventListener("touchcancel", release);
    list.removeEventListener("wheel", onWheel);
    list.removeEventListener("keydown", onKeyDown);
  };
}
