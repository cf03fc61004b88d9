/** Phone browsers cannot show their screen to others. */
export function canCaptureScreen(): boolean {
  return typeof navigator !== "undefined" && "getDisplayMedia" in (navigator.mediaDevices ?? {});
}

/** The answer to `chooseScreen` if the system does not let the browser capture. */
export const captureForbidden = -2;
