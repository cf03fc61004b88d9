import type { MouseEvent, PointerEvent } from "react";
import { toFrame } from "../../../platform/frame/frame";

/** Shorter movements, in pixels, do not count as a drag. */
const slack = 10;

/** Reports vertical drags with one finger or the mouse that start in the element, even if they end outside. */
export function foldByDrag(onDrag: (isDown: boolean) => void) {
  let drag: AbortController | undefined;
  let hasMoved = false;
  return {
    onPointerDown({ isPrimary, clientX, clientY }: PointerEvent) {
      drag?.abort();
      // The browser handles two fingers: they zoom.
      if (!isPrimary) return;
      drag = new AbortController();
      const { signal } = drag;
      const start = toFrame(clientX, clientY);
      const end = (event: globalThis.PointerEvent) => {
        drag?.abort();
        const { x, y } = toFrame(event.clientX, event.clientY);
        const way = { x: x - start.x, y: y - start.y };
        hasMoved = Math.hypot(way.x, way.y) > slack;
        // Runs after the click that the browser sends after the drag.
        setTimeout(() => {
          hasMoved = false;
        });
        if (hasMoved && Math.abs(way.y) > Math.abs(way.x)) onDrag(way.y > 0);
      };
      window.addEventListener("pointerup", end, { signal });
      window.addEventListener("pointercancel", () => drag?.abort(), { signal });
    },
    /** Ignores the click at the end of a drag with the mouse. */
    onClickCapture(event: MouseEvent) {
      if (hasMoved) event.stopPropagation();
    },
  };
}
