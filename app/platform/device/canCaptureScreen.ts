/** Phone browsers cannot show their screen to others. */
export function canCaptureScreen(): boolean {
  return typeof navigator !== "undefined" && "getDisplayMedia" in (navigator.mediaDevices ?? {});
}
