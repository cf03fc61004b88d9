import type { MouseEvent, PointerEvent } from "react";
import { toFrame } from "../../../platform/frame/frame";

/** Fingers tremble. */
const slack = 10;

/** Hears of each drag up or down with one finger, or with the mouse, wherever it begins in an element. */
export function foldByDrag(onDrag: (isDown: boolean) => void) {
  let start: { x: number; y: number } | undefined;
  let isDrag = false;
  return {
    onPointerDown({ isPrimary, clientX, clientY }: PointerEvent) {
      // Two fingers are the browser's: they enlarge what is shared.
      start = isPrimary ? toFrame(clientX, clientY) : undefined;
      isDrag = false;
    },
    onPointerCancel() {
      start = undefined;
    },
    onPointerUp({ clientX, clientY }: PointerEvent) {
      if (!start) return;
      const end = toFrame(clientX, clientY);
      const way = { x: end.x - start.x, y: end.y - start.y };
      start = undefined;
      isDrag = Math.hypot(way.x, way.y) > slack;
      if (isDrag && Math.abs(way.y) > Math.abs(way.x)) onDrag(way.y > 0);
    },
    /** A drag with the mouse ends in a click, which is meant for nothing. */
    onClickCapture(event: MouseEvent) {
      if (isDrag) event.stopPropagation();
      isDrag = false;
    },
  };
}
