import { useSyncExternalStore } from "react";

function subscribe(onChange: () => void): () => void {
  window.visualViewport?.addEventListener("resize", onChange);
  return () => window.visualViewport?.removeEventListener("resize", onChange);
}

/** Whether two fingers have enlarged the page. One finger then moves it. */
export function useIsZoomed(): boolean {
  return useSyncExternalStore(subscribe, () => (window.visualViewport?.scale ?? 1) > 1.01);
}
