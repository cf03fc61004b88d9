import type { ViewRequest } from "../../app/platform/channels/Host";
import { canCaptureScreen } from "../../app/platform/device/canCaptureScreen";
import type { ScreenShare } from "./ScreenShare";

/** A captured screen that the app does not take up is closed again. */
const takeUpWithin = 10_000;
const ready = "isScreenPushReady";

/** Sharing as on an iPhone: first the person chooses his screen, then the app hands over who shares and where. */
export class ScreenPicker {
  private unused: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly screen: ScreenShare,
    private readonly values: Map<string, string>,
    private readonly onPressed: () => void,
  ) {}

  /** An invisible button over the app's own. */
  readonly fillView = ({ box, params }: ViewRequest): (() => void) => {
    const button = document.createElement("button");
    button.type = "button";
    button.ariaLabel = String(params.label ?? "");
    Object.assign(button.style, { width: "100%", height: "100%", padding: "0", border: "none", background: "none" });
    button.addEventListener("click", () => this.press());
    box.append(button);
    return () => button.remove();
  };

  /** The last value of a share is that it is not ready yet: from then on it can begin. Nobody who writes waits for that. */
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
    // Without a capture the app goes on, and tells why there is none.
    if (canCaptureScreen() && !(await this.screen.choose())) return;
    clearTimeout(this.unused);
    this.unused = setTimeout(() => this.screen.stop(), takeUpWithin);
    this.onPressed();
  }
}
