/** What the app and the screen capture share where the system itself runs the capture. */
export class AppGroup {
  readonly values = new Map<string, string>();
  /** Whoever captures the screen puts here how that ends. */
  endCapture = (): void => {};
}
