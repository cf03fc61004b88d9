import { type RefObject, useLayoutEffect, useRef } from "react";

/** Makes an element inert for a time, and restores its focus afterwards. */
export function useInert<Box extends HTMLElement>(isInert: boolean): { ref: RefObject<Box | null>; inert: boolean } {
  const box = useRef<Box>(null);
  const left = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (isInert) {
      left.current = focused instanceof HTMLElement && box.current?.contains(focused) ? focused : null;
    } else {
      // Not if the user has moved the focus elsewhere meanwhile.
      if (focused?.contains(box.current)) left.current?.focus({ preventScroll: true });
      left.current = null;
    }
  }, [isInert]);
  return { ref: box, inert: isInert };
}
