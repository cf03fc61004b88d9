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

/** In milliseconds. A hand that writes lifts its pen only for moments, and rests on the screen meanwhile. */
const penReturnsWithin = 1_000;

/** In milliseconds. Touches that begin so close together are no drawing: a hand comes to rest, or two fingers pinch. */
const handLandsWithin = 200;

/**
 * Follows the one finger that draws on an element. `begin` may refuse it. Points are relative to the element, in pixels
 * of the frame.
 */
export function followHand(element: HTMLElement, begin: (point: Point) => Gesture | undefined): Hand {
  const signs = new AbortController();
  const { signal } = signs;
  const down = new Set<number>();
  let drawing: { start: PointerEvent; gesture: Gesture; left: number; top: number } | undefined;
  /** After a second finger has touched, nothing is drawn until all fingers are lifted. */
  let isCrowded = false;
  /** When a pen last touched the screen, or moved above it. */
  let penSeen = Number.NEGATIVE_INFINITY;

  const pointIn = ({ left, top }: { left: number; top: number }, { clientX, clientY }: PointerEvent): Point => {
    const { x, y } = toFrame(clientX, clientY);
    return { x: x - left, y: y - top };
  };

  const lift = (how: "end" | "cancel") => {
    const last = drawing;
    drawing = undefined;
    last?.gesture[how]();
  };

  const seePen = ({ pointerType, timeStamp }: PointerEvent) => {
    if (pointerType === "pen") penSeen = timeStamp;
  };

  /** Whether the user writes with a pen. Then the hand that holds it causes the touches. */
  const isPenInUse = (now: number): boolean => {
    // Without its capture, the pen has gone, and its `pointerup` was lost.
    const isPenDown = drawing?.start.pointerType === "pen" && element.hasPointerCapture(drawing.start.pointerId);
    return isPenDown || now - penSeen < penReturnsWithin;
  };

  const onDown = (event: PointerEvent) => {
    const { pointerId, pointerType, button, isPrimary, timeStamp } = event;
    if (pointerType === "mouse" && button !== 0) return;
    if (pointerType === "touch" && isPenInUse(timeStamp)) return;
    // The hand was on the screen before its pen.
    if (pointerType === "pen" && drawing?.start.pointerType === "touch") lift("cancel");
    if (isPrimary || pointerType === "pen") {
      // Before a first finger, others only seem to be down: their `pointerup` was lost. Beside a pen, they do not count.
      lift("end");
      down.clear();
      isCrowded = false;
    }
    down.add(pointerId);
    if (down.size > 1) {
      lift(drawing && timeStamp - drawing.start.timeStamp < handLandsWithin ? "cancel" : "end");
      if (!isCrowded) KVToast.show(getLocale("Wb_not_support_multi_fingers"), { duration: 1 });
      isCrowded = true;
      return;
    }
    const place = placeInFrame(element);
    const gesture = begin(pointIn(place, event));
    if (!gesture) return;
    element.setPointerCapture(pointerId);
    drawing = { start: event, gesture, left: place.left, top: place.top };
  };

  const onMove = (event: PointerEvent) => {
    if (drawing?.start.pointerId !== event.pointerId) return;
    const { gesture, ...place } = drawing;
    // The browser may have recorded several positions since the last frame.
    const seen = event.getCoalescedEvents?.() ?? [];
    gesture.move((seen.length > 0 ? seen : [event]).map((one) => pointIn(place, one)));
  };

  const onUp = (how: "end" | "cancel") => (event: PointerEvent) => {
    if (drawing?.start.pointerId === event.pointerId) lift(how);
    down.delete(event.pointerId);
    if (down.size === 0) isCrowded = false;
  };

  element.addEventListener("pointerdown", onDown, { signal });
  element.addEventListener("pointermove", onMove, { signal });
  for (const sign of ["pointerdown", "pointermove", "pointerup"] as const)
    window.addEventListener(sign, seePen, { signal });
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
