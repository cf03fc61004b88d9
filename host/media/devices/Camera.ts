import { devices } from "../../../app/platform/device/devices";
import { startWhenAllowed } from "../startWhenAllowed";
import { type Beauty, beautify } from "./beauty";
import { Device } from "./Device";

/** In milliseconds. The first second of video is left to those who wait for it. */
const beautyDelay = 1_000;

/** The camera: open only while it is previewed or sent. */
export class Camera {
  private readonly device: Device;
  /** Plays the raw video: for its frames, and for its size, which changes when a phone is turned. */
  private readonly viewer = document.createElement("video");
  private raw: MediaStreamTrack | undefined;
  private beauty: Beauty | undefined;
  private beautyStart: ReturnType<typeof setTimeout> | undefined;
  private wantsBeauty = true;
  private canBeautify = true;
  private readonly uses = { preview: false, sending: false };
  private front = true;

  constructor(
    private readonly onChange: () => void,
    onLost: () => void,
  ) {
    this.device = new Device("camera", () => this.update(), onLost);
    Object.assign(this.viewer, { muted: true, playsInline: true });
    this.viewer.addEventListener("resize", onChange);
    document.addEventListener("visibilitychange", () => this.update());
  }

  /** Returns whether the camera is open. */
  use(purpose: keyof typeof this.uses): Promise<boolean> {
    this.uses[purpose] = true;
    this.onChange();
    return this.device.open();
  }

  stop(purpose: keyof typeof this.uses): void {
    this.uses[purpose] = false;
    if (this.uses.preview || this.uses.sending) this.onChange();
    else this.device.close();
  }

  close(): void {
    for (const purpose of ["preview", "sending"] as const) this.stop(purpose);
  }

  /** The direction is only a preference: a computer's only camera serves both. */
  async face(front: boolean): Promise<void> {
    if (this.front === front) return;
    this.front = front;
    devices.chooseCamera(front ? "user" : "environment");
    await this.device.reopen();
  }

  beautify(wanted: boolean): void {
    this.wantsBeauty = wanted;
    this.update();
  }

  get facesUser(): boolean {
    return this.front;
  }

  /** The track that is previewed and sent. */
  get picture(): MediaStreamTrack | undefined {
    return this.beauty?.track ?? this.raw;
  }

  get isPreviewed(): boolean {
    return this.uses.preview;
  }

  get isSent(): boolean {
    return this.uses.sending && this.raw !== undefined;
  }

  get size(): { width: number; height: number } {
    const { videoWidth, videoHeight } = this.viewer;
    const { width = 0, height = 0 } = this.raw?.getSettings() ?? {};
    return videoWidth > 0 ? { width: videoWidth, height: videoHeight } : { width, height };
  }

  private update(): void {
    const raw = this.device.delivering;
    if (raw !== this.raw) {
      this.raw = raw;
      this.viewer.srcObject = raw ? new MediaStream([raw]) : null;
      if (raw) startWhenAllowed(() => this.viewer.play());
    }
    // A hidden page draws nothing.
    const draws = raw !== undefined && document.visibilityState === "visible";
    if (draws && this.wantsBeauty && this.canBeautify) {
      this.beautyStart ??= setTimeout(() => this.startBeauty(), beautyDelay);
    } else this.stopBeauty();
    this.onChange();
  }

  private startBeauty(): void {
    if (this.viewer.videoWidth === 0) {
      // A slow camera has no picture yet.
      this.beautyStart = setTimeout(() => this.startBeauty(), beautyDelay);
      return;
    }
    this.beauty = beautify(this.viewer, () => this.giveUpBeauty());
    if (this.beauty) this.onChange();
    else this.giveUpBeauty();
  }

  private stopBeauty(): void {
    clearTimeout(this.beautyStart);
    this.beautyStart = undefined;
    this.beauty?.stop();
    this.beauty = undefined;
  }

  /** On a slow device the frame rate matters more than smooth skin. */
  private giveUpBeauty(): void {
    this.canBeautify = false;
    this.update();
  }
}
