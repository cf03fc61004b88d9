import { setting } from "../address";

/** Exactly one of `isIOS` and `isAndroid` is true: what is no iPhone or iPad counts as Android. */
export function isIOS(): boolean {
  const wanted = setting("platform");
  if (wanted) return wanted === "ios";
  if (typeof navigator === "undefined") return false;
  const { userAgent, maxTouchPoints } = navigator;
  // An iPad calls itself a Macintosh, but no Macintosh has touch points.
  return /iPhone|iPad|iPod/.test(userAgent) || (/Macintosh/.test(userAgent) && maxTouchPoints > 1);
}

export function isAndroid(): boolean {
  return !isIOS();
}
