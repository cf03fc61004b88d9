import { fullScreen, isTouchDevice } from "./frame/fullScreen";

let keepOn = false;
let lock: WakeLockSentinel | undefined;

/** Keeps the screen from going dark. Browsers end that whenever the page is hidden, so it is asked for again. */
export function keepScreenOn(on: boolean): void {
  if (keepOn === on) return;
  keepOn = on;
  if (on) document.addEventListener("visibilitychange", hold);
  else document.removeEventListener("visibilitychange", hold);
  void hold();
}

async function hold(): Promise<void> {
  if (keepOn && document.visibilityState === "visible") {
    // A refusal, with a low battery for example, is no failure.
    lock = await navigator.wakeLock?.request("screen").catch(() => undefined);
  }
  if (!keepOn) {
    void lock?.release();
    lock = undefined;
  }
}

/** The phone's own bars around the app. Where the browser decides alone, and on a desktop, nothing changes. */
export function showSystemBars(shown: boolean): void {
  if (isTouchDevice()) fullScreen("hidden bars", !shown).catch(() => {});
}

/** The bars that the phone and its browser keep around the app: white ones for its pages, black ones for a meeting. */
export function darkenSystemBars(dark: boolean): void {
  document.querySelector('meta[name="theme-color"]')?.setAttribute("content", dark ? "#000000" : "#ffffff");
}
