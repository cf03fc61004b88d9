/** Phone browsers cannot show their screen to others. */
export function canCaptureScreen(): boolean {
  return typeof navigator !== "undefined" && "getDisplayMedia" in (navigator.mediaDevices ?? {});
}

/** The answer to `chooseScreen` if the browser cannot capture, for example because the system forbids it. */
export const cannotCapture = -2;
