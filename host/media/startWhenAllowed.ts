/** After a touch or a key press the page may play sound. */
const gestures = ["pointerup", "keydown"];

/** Calls `touched` at each touch or key press. Returns a function that ends this. */
export function onTouch(touched: () => void): () => void {
  for (const gesture of gestures) document.addEventListener(gesture, touched, true);
  return () => {
    for (const gesture of gestures) document.removeEventListener(gesture, touched, true);
  };
}

/** Starts playback. If the browser blocks it, retries when the user touches the page. */
export function startWhenAllowed(start: () => Promise<void>): void {
  start().catch((error) => {
    // Any other error means that a newer call has replaced this one.
    if (error.name !== "NotAllowedError") return;
    const end = onTouch(() => {
      end();
      startWhenAllowed(start);
    });
  });
}
