import { useEffect, useRef } from "react";

/** Milliseconds without a step after which a scroller stands still. */
const pause = 100;

/** Tells whether something scrolls at this moment: to set its place would stop a flick. */
export function useMovement(scroller: HTMLElement): () => boolean {
  const last = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    const note = () => {
      last.current = performance.now();
    };
    scroller.addEventListener("scroll", note, { passive: true });
    return () => scroller.removeEventListener("scroll", note);
  }, [scroller]);
  return () => performance.now() - last.current < pause;
}
