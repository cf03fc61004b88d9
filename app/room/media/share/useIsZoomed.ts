import { useSyncExternalStore } from "react";

function subscribe(onChange: () => void): () => void {
  window.visualViewport?.addEventListener("resize", onChange);
  return () => window.visualViewport?.removeEventListener("resize", onChange);
}

/** Whether the user has zoomed in. One finger then moves the page. */
export function useIsZoomed(): boolean {
  return useSyncExternalStore(subscribe, () => (window.visualViewport?.scale ?? 1) > 1.01);
}
