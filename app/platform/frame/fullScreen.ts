import { undoZoom } from "./zoom";

const reasons = new Set<"landscape" | "hidden bars">();
let lastChange: Promise<void> = Promise.resolve();
let isZoomAllowed = false;

/** Whether the user points with fingers. On a computer without a mouse he points with nothing. */
export function isTouchDevice(): boolean {
  return matchMedia("(pointer: coarse)").matches;
}

/** Whether the app has room for a column, and is read as the device is held: on computers and tablets. */
export function isLargeScreen(): boolean {
  return !isTouchDevice() || Math.min(screen.width, screen.height) > 600;
}

/** Adds or removes a reason for full screen. It ends with the last reason. Rejects if the browser refuses. */
export function fullScreen(reason: "landscape" | "hidden bars", on: boolean): Promise<void> {
  if (on) reasons.add(reason);
  else reasons.delete(reason);
  const change = lastChange.then(follow);
  lastChange = change.catch(() => {});
  return change;
}

/** Browsers do not zoom in full screen. While the user may want to zoom, there is none, whatever its reasons. */
export function allowZoom(on: boolean): void {
  isZoomAllowed = on;
  if (on) update();
  else {
    undoZoom();
    // Browsers only return to full screen at a tap. What was tapped acts first: it may need the tap, too.
    addEventListener("click", () => setTimeout(update), { once: true, capture: true });
  }
}

function update(): void {
  lastChange = lastChange.then(follow).catch(() => {});
}

async function follow(): Promise<void> {
  const wanted = reasons.size > 0 && !isZoomAllowed;
  if (wanted === Boolean(document.fullscreenElement)) return;
  if (wanted) await document.documentElement.requestFullscreen({ navigationUI: "hide" });
  else await document.exitFullscreen();
}
