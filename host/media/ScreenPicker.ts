import type { ViewRequest } from "../../app/platform/channels/Host";
import { canCaptureScreen } from "../../app/platform/device/canCaptureScreen";
import type { ScreenShare } from "./ScreenShare";

/** A captured screen that the app does not use within this time is released. */
const takeUpWithin = 10_000;
const ready = "isScreenPushReady";

/** Sharing as on an iPhone: the user chooses a screen first, then the app sends the uid and token. */
export class ScreenPicker {
  private unused: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly screen: ScreenShare,
    private readonly values: Map<string, string>,
    private readonly onPressed: () => void,
  ) {}

  /** An invisible button on top of the app's own. */
  readonly fillView = ({ box, params }: ViewRequest): (() => void) => {
    const button = document.createElement("button");
    button.type = "button";
    button.ariaLabel = String(params.label ?? "");
    Object.assign(button.style, { width: "100%", height: "100%", padding: "0", border: "none", background: "none" });
    button.addEventListener("click", () => this.press());
    box.append(button);
    return () => button.remove();
  };

  /**
   * The app's last write for a share is "not ready yet": after it, the share begins. The write does not wait for that.
   */
  write(key: string, value: string): void {
    this.values.set(key, value);
    if (key !== ready || value !== "0") return;
    clearTimeout(this.unused);
    this.begin().catch((error) => console.error("The chosen screen is not sent:", error));
  }

  private async begin(): Promise<void> {
    const isSent = await this.screen.publish(this.values.get("uid") ?? "", this.values.get("token") ?? "");
    if (isSent) this.values.set(ready, "1");
  }

  private async press(): Promise<void> {
    // Where the browser cannot capture, the app continues and explains why.
    if (canCaptureScreen() && (await this.screen.choose()) !== 0) return;
    clearTimeout(this.unused);
    this.unused = setTimeout(() => this.screen.stop(), takeUpWithin);
    this.onPressed();
  }
}
