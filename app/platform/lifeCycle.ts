type LifeCycleState = "inactive" | "paused" | "resumed" | "detached";

/**
 * Tells when the page is hidden ("inactive", then "paused"), visible again ("resumed") and left ("detached"). A lost
 * focus is ignored: a permission question takes it, too.
 */
export function onLifeCycle(heard: (state: LifeCycleState) => void): () => void {
  const signs = new AbortController();
  const { signal } = signs;
  document.addEventListener(
    "visibilitychange",
    () => {
      if (document.visibilityState === "visible") heard("resumed");
      else {
        heard("inactive");
        heard("paused");
      }
    },
    { signal },
  );
  window.addEventListener("pagehide", () => heard("detached"), { signal });
  return () => signs.abort();
}
