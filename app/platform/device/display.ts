import { fullScreen, isTouchDevice } from "../frame/fullScreen";

let lock: Promise<WakeLockSentinel | undefined> | undefined;

/** Keeps the screen on. Browsers end this when the page is hidden, so it is requested again when the page is back. */
export function keepScreenOn(on: boolean): void {
  if (on) {
    document.addEventListener("visibilitychange", hold);
    hold();
  } else {
    document.removeEventListener("visibilitychange", hold);
    letGo();
  }
}

function hold(): void {
  letGo();
  // A refusal, with a low battery for example, is no failure.
  if (document.visibilityState === "visible") lock = navigator.wakeLock?.request("screen").catch(() => undefined);
}

function letGo(): void {
  void lock?.then((held) => held?.release());
  lock = undefined;
}

/** Shows or hides the phone's own bars. Does nothing on a desktop, or where the browser refuses. */
export function showSystemBars(shown: boolean): void {
  if (isTouchDevice()) fullScreen("hidden bars", !shown).catch(() => {});
}

/** Colours the bars of the phone and its browser: black for a meeting, white for other pages. */
export function darkenSystemBars(dark: boolean): void {
  document.querySelector('meta[name="theme-color"]')?.setAttribute("content", dark ? "#000000" : "#ffffff");
  // Since iOS 26 the bars take the colour of the page behind the app.
  document.documentElement.style.background = dark ? "#000" : "";
}
