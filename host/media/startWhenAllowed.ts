/** Touches and keys: after either, the page may play sound. */
const gestures = ["pointerup", "keydown"];

/** Calls back each time the person touches the page. The answer ends it. */
export function onTouch(touched: () => void): () => void {
  for (const gesture of gestures) document.addEventListener(gesture, touched, true);
  return () => {
    for (const gesture of gestures) document.removeEventListener(gesture, touched, true);
  };
}

/** Starts what the browser may hold back until the person touches the page. */
export function startWhenAllowed(start: () => Promise<void>): void {
  start().catch((error) => {
    // Any other refusal means that something newer took its place.
    if (error.name !== "NotAllowedError") return;
    const end = onTouch(() => {
      end();
      startWhenAllowed(start);
    });
  });
}
