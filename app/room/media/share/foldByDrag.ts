import type { MouseEvent, PointerEvent } from "react";
import { toFrame } from "../../../platform/frame/frame";

/** Fingers tremble. */
const slack = 10;

/** Hears of each drag up or down with one finger, or with the mouse, that begins in an element, wherever it ends. */
export function foldByDrag(onDrag: (isDown: boolean) => void) {
  let drag: AbortController | undefined;
  let hasMoved = false;
  return {
    onPointerDown({ isPrimary, clientX, clientY }: PointerEvent) {
      drag?.abort();
      // Two fingers are the browser's: they enlarge what is shared.
      if (!isPrimary) return;
      drag = new AbortController();
      const { signal } = drag;
      const start = toFrame(clientX, clientY);
      const end = (event: globalThis.PointerEvent) => {
        drag?.abort();
        const { x, y } = toFrame(event.clientX, event.clientY);
        const way = { x: x - start.x, y: y - start.y };
        hasMoved = Math.hypot(way.x, way.y) > slack;
        // The click that follows comes before this.
        setTimeout(() => {
          hasMoved = false;
        });
        if (hasMoved && Math.abs(way.y) > Math.abs(way.x)) onDrag(way.y > 0);
      };
      window.addEventListener("pointerup", end, { signal });
      window.addEventListener("pointercancel", () => drag?.abort(), { signal });
    },
    /** A drag with the mouse ends in a click, which is meant for nothing. */
    onClickCapture(event: MouseEvent) {
      if (hasMoved) event.stopPropagation();
    },
  };
}
