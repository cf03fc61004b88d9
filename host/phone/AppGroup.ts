/** Values shared by the app and the screen capture; on a phone the system runs the capture. */
export class AppGroup {
  readonly values = new Map<string, string>();
  /** Set by the screen capture. */
  endCapture = (): void => {};
}
