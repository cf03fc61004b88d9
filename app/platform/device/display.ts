import { fullScreen, isTouchDevice } from "../frame/fullScreen";

let lock: Promise<WakeLockSentinel | undefined> | undefined;

/** Keeps the screen from going dark. Browsers end that whenever the page is hidden, so it is asked for again. */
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

/** The phone's own bars around the app. Where the browser decides alone, and on a desktop, nothing changes. */
export function showSystemBars(shown: boolean): void {
  if (isTouchDevice()) fullScreen("hidden bars", !shown).catch(() => {});
}

/** The bars that the phone and its browser keep around the app: white ones for its pages, black ones for a meeting. */
export function darkenSystemBars(dark: boolean): void {
  document.querySelector('meta[name="theme-color"]')?.setAttribute("content", dark ? "#000000" : "#ffffff");
  // Since iOS 26 the bars take the colour of the page behind the app.
  document.documentElement.style.background = dark ? "#000" : "";
}
