/** Starts what the browser may hold back until the person touches the page. */
export function startWhenAllowed(start: () => Promise<void>): void {
  start().catch((error) => {
    // Any other refusal means that something newer took its place.
    if (error.name !== "NotAllowedError") return;
    document.addEventListener("pointerup", () => startWhenAllowed(start), { once: true });
  });
}
