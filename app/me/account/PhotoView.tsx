import { observer } from "mobx-react-lite";
import { type KeyboardEvent, type PointerEvent, useEffect, useRef } from "react";
import { getLocale } from "../../core/texts/KVLocale";
import { toFrame } from "../../platform/frame/frame";
import { placeInFrame } from "../../platform/frame/measureInFrame";
import type { PhotoFrame } from "./PhotoFrame";
import styles from "./PhotoView.module.css";

interface Point {
  x: number;
  y: number;
}

const steps: Record<string, Point> = {
  ArrowLeft: { x: 0.05, y: 0 },
  ArrowRight: { x: -0.05, y: 0 },
  ArrowUp: { x: 0, y: 0.05 },
  ArrowDown: { x: 0, y: -0.05 },
};
const zooms: Record<string, number> = { "+": 1.1, "=": 1.1, "-": 1 / 1.1 };

/** Wheel pixels that zoom by the factor e. Browsers report a pinch on a touchpad as small wheel events with Ctrl. */
const zoomWay = { wheel: 500, touchpad: 100 };

/**
 * A photo behind a square frame. One finger moves it, two fingers zoom; mouse, wheel and keys work, too. The whole view
 * takes touches, not just the frame.
 */
export const PhotoView = observer(function PhotoView({ address, frame }: { address: string; frame: PhotoFrame }) {
  const view = useRef<HTMLDivElement>(null);
  const square = useRef<HTMLDivElement>(null);
  const fingers = useRef(new Map<number, Point>());
  const { left, top, right, bottom } = frame.area;

  /** Relative to the frame's centre, in fractions of its side. */
  const placeOf = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => {
    const box = placeInFrame(square.current as Element);
    const { x, y } = toFrame(clientX, clientY);
    return { x: (x - box.x) / box.width - 0.5, y: (y - box.y) / box.height - 0.5 };
  };

  useEffect(() => {
    const { current } = view;
    // React's wheel listeners are passive, so they cannot stop the page from scrolling.
    const zoomByWheel = (event: WheelEvent) => {
      event.preventDefault();
      const way = event.ctrlKey ? zoomWay.touchpad : zoomWay.wheel;
      frame.zoomBy(Math.exp(-event.deltaY / way), placeOf(event));
    };
    current?.addEventListener("wheel", zoomByWheel, { passive: false });
    return () => current?.removeEventListener("wheel", zoomByWheel);
  });

  const press = (event: PointerEvent) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    fingers.current.set(event.pointerId, placeOf(event));
  };
  const move = (event: PointerEvent) => {
    const before = [...fingers.current.values()];
    if (!fingers.current.has(event.pointerId)) return;
    fingers.current.set(event.pointerId, placeOf(event));
    const now = [...fingers.current.values()];
    const [from, to] = [middleOf(before), middleOf(now)];
    frame.moveBy({ x: to.x - from.x, y: to.y - from.y });
    if (now.length > 1) frame.zoomBy(spanOf(now) / spanOf(before), to);
  };
  const release = ({ pointerId }: PointerEvent) => fingers.current.delete(pointerId);
  const pressKey = (event: KeyboardEvent) => {
    const step = steps[event.key];
    const zoom = zooms[event.key];
    if (step) frame.moveBy(step);
    else if (zoom) frame.zoomBy(zoom);
    else return;
    event.preventDefault();
  };

  return (
    <div
      ref={view}
      role="application"
      aria-label={getLocale("Control_frame_photo")}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys move the photo.
      tabIndex={0}
      className={styles.view}
      onPointerDown={press}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
      onKeyDown={pressKey}
    >
      <div ref={square} className={styles.square}>
        <img
          src={address}
          alt=""
          draggable={false}
          style={{
            width: `${100 / (right - left)}%`,
            height: `${100 / (bottom - top)}%`,
            transform: `translate(${-left * 100}%, ${-top * 100}%)`,
          }}
        />
      </div>
    </div>
  );
});

function middleOf([first = { x: 0, y: 0 }, second = first]: Point[]): Point {
  return { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 };
}

/** The distance of two fingers. Never 0, as the zoom divides by it. */
function spanOf([first = { x: 0, y: 0 }, second = first]: Point[]): number {
  return Math.max(0.01, Math.hypot(first.x - second.x, first.y - second.y));
}
