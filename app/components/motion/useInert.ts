import { type RefObject, useLayoutEffect, useRef } from "react";

/** Takes touches, keys and the focus from an element for a time. Then the focus is where it was. */
export function useInert<Box extends HTMLElement>(isInert: boolean): { ref: RefObject<Box | null>; inert: boolean } {
  const box = useRef<Box>(null);
  const left = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (isInert) {
      left.current = focused instanceof HTMLElement && box.current?.contains(focused) ? focused : null;
    } else {
      // Whoever has gone elsewhere meanwhile stays there.
      if (focused?.contains(box.current)) left.current?.focus({ preventScroll: true });
      left.current = null;
    }
  }, [isInert]);
  return { ref: box, inert: isInert };
}
