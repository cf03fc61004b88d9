import { type DeviceKind, devices } from "../../../app/platform/device/devices";

/** How long the system has to return a device by itself, in milliseconds. */
const giveBackTime = 1_000;

/**
 * One device of the page, open while it is wanted. A phone call, another app or an unplugged headset may mute or end
 * its track at any time; the device is then reopened as soon as possible.
 */
export class Device {
  private track: MediaStreamTrack | undefined;
  private wanted = false;
  private opening: Promise<void> | undefined;
  private isGone = false;

  constructor(
    private readonly kind: DeviceKind,
    private readonly onChange: () => void,
    /** The device was in use, and is now missing or no longer allowed. */
    private readonly onLost: () => void = () => {},
  ) {
    navigator.mediaDevices?.addEventListener("devicechange", () => this.recover());
    document.addEventListener("visibilitychange", () => setTimeout(() => this.recover(), giveBackTime));
  }

  /** The track, while it delivers sound or video. */
  get delivering(): MediaStreamTrack | undefined {
    return this.track?.readyState === "live" && !this.track.muted ? this.track : undefined;
  }

  /** Returns whether the device is open. A user who refuses it is asked again only after turning it on again. */
  async open(): Promise<boolean> {
    this.wanted = true;
    if (!this.isOpen) await this.take();
    this.wanted = this.isOpen;
    return this.isOpen;
  }

  close(): void {
    this.wanted = false;
    // The request for permission may have opened the device before it was wanted.
    devices.take(this.kind)?.stop();
    this.stop();
  }

  /** The old track is stopped first: phones open a device only once. */
  async reopen(): Promise<void> {
    if (!this.wanted) return;
    await this.opening;
    this.stop();
    await this.take();
  }

  private get isOpen(): boolean {
    return this.track?.readyState === "live";
  }

  private take(): Promise<void> {
    this.opening ??= this.ask().finally(() => {
      this.opening = undefined;
    });
    return this.opening;
  }

  private async ask(): Promise<void> {
    try {
      await devices.open([this.kind]);
    } catch (error) {
      console.warn(`The ${this.kind} cannot be used: ${error}`);
      this.isGone = error instanceof DOMException && ["NotFoundError", "NotAllowedError"].includes(error.name);
      return;
    }
    const track = devices.take(this.kind);
    if (!this.wanted) {
      track?.stop();
      return;
    }
    this.track = track;
    for (const event of ["mute", "unmute"]) track?.addEventListener(event, this.onChange);
    track?.addEventListener("ended", () => {
      this.onChange();
      this.recover();
    });
    this.onChange();
  }

  private stop(): void {
    this.track?.stop();
    this.track = undefined;
    this.onChange();
  }

  private async recover(): Promise<void> {
    if (!this.wanted || this.opening || this.delivering || document.visibilityState !== "visible") return;
    this.isGone = false;
    await this.reopen();
    if (!this.isGone || !this.wanted) return;
    this.wanted = false;
    this.onLost();
  }
}
