import { useEffect, useSyncExternalStore } from "react";
import { allowZoom } from "../../../platform/frame/fullScreen";
import { isZoomed } from "../../../platform/frame/zoom";

function subscribe(onChange: () => void): () => void {
  window.visualViewport?.addEventListener("resize", onChange);
  return () => window.visualViewport?.removeEventListener("resize", onChange);
}

/** Lets the user zoom while the view is shown. Returns whether he has zoomed in. */
export function useZoom(): boolean {
  useEffect(() => {
    allowZoom(true);
    return () => allowZoom(false);
  }, []);
  return useSyncExternalStore(subscribe, isZoomed);
}
