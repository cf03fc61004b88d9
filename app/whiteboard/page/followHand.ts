import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import { toFrame } from "../../platform/frame/frame";
import { placeInFrame } from "../../platform/frame/measureInFrame";
import type { Point } from "../board/WBUtil";

/** One stroke of a finger, a pen or a mouse, from touching down until lifting. */
export interface Gesture {
  move(points: readonly Point[]): void;
  end(): void;
  /** The touch was a mistake, for example a palm on the screen. */
  cancel(): void;
}

export interface Hand {
  /** Ends the current stroke. The finger must lift before it can draw again. */
  lift(how: "end" | "cancel"): void;
  stop(): void;
}

/**
 * Follows the one finger that draws on an element. `begin` may refuse it. Points are relative to the element, in pixels
 * of the frame.
 */
export function followHand(element: HTMLElement, begin: (point: Point) => Gesture | undefined): Hand {
  const signs = new AbortController();
  const { signal } = signs;
  const down = new Set<number>();
  let drawing: { pointer: number; isPen: boolean; gesture: Gesture; left: number; top: number } | undefined;
  /** After a second finger has touched, nothing is drawn until all fingers are lifted. */
  let isCrowded = false;

  const pointIn = ({ left, top }: { left: number; top: number }, { clientX, clientY }: PointerEvent): Point => {
    const { x, y } = toFrame(clientX, clientY);
    return { x: x - left, y: y - top };
  };

  const lift = (how: "end" | "cancel") => {
    const last = drawing;
    drawing = undefined;
    last?.gesture[how]();
  };

  const onDown = (event: PointerEvent) => {
    const { pointerId, pointerType, button, isPrimary } = event;
    if (pointerType === "mouse" && button !== 0) return;
    const isPen = pointerType === "pen";
    // The writing hand rests on the screen. Without its capture, the pen has gone, and its `pointerup` was lost.
    if (drawing?.isPen && !isPen && element.hasPointerCapture(drawing.pointer)) return;
    if (isPrimary) {
      // This is the first finger on the screen. If others still seem to be down, their `pointerup` was lost.
      lift(isPen && !drawing?.isPen ? "cancel" : "end");
      down.clear();
      isCrowded = false;
    }
    down.add(pointerId);
    if (down.size > 1) {
      lift("end");
      if (!isCrowded) KVToast.show(getLocale("Wb_not_support_multi_fingers"), { duration: 1 });
      isCrowded = true;
      return;
    }
    const place = placeInFrame(element);
    const gesture = begin(pointIn(place, event));
    if (!gesture) return;
    element.setPointerCapture(pointerId);
    drawing = { pointer: pointerId, isPen, gesture, left: place.left, top: place.top };
  };

  const onMove = (event: PointerEvent) => {
    if (drawing?.pointer !== event.pointerId) return;
    const { gesture, ...place } = drawing;
    // The browser may have recorded several positions since the last frame.
    const seen = event.getCoalescedEvents?.() ?? [];
    gesture.move((seen.length > 0 ? seen : [event]).map((one) => pointIn(place, one)));
  };

  const onUp = (how: "end" | "cancel") => (event: PointerEvent) => {
    if (drawing?.pointer === event.pointerId) lift(how);
    down.delete(event.pointerId);
    if (down.size === 0) isCrowded = false;
  };

  element.addEventListener("pointerdown", onDown, { signal });
  element.addEventListener("pointermove", onMove, { signal });
  // A pointer that is not captured may lift outside the element.
  window.addEventListener("pointerup", onUp("end"), { signal });
  window.addEventListener("pointercancel", onUp("cancel"), { signal });
  return {
    lift,
    stop() {
      lift("end");
      signs.abort();
    },
  };
}
