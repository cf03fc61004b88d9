import { Device } from "./Device";
import { Voice } from "./Voice";

/** The microphone: open from its first use until the meeting ends, because a muted one must answer at once. */
export class Microphone {
  private readonly device: Device;
  private voice: Voice | undefined;
  private sending = false;
  private readonly denoise = { wanted: false, strength: 1 };

  constructor(
    private readonly onChange: () => void,
    onLost: () => void,
  ) {
    this.device = new Device("microphone", () => this.update(), onLost);
  }

  /** Answers whether there is sound. */
  send(): Promise<boolean> {
    this.sending = true;
    this.onChange();
    return this.device.open();
  }

  mute(): void {
    this.sending = false;
    this.onChange();
  }

  close(): void {
    this.mute();
    this.device.close();
  }

  /** What goes out, if anything does. */
  get sound(): MediaStreamTrack | undefined {
    return this.sending ? this.voice?.track : undefined;
  }

  get volume(): number {
    return this.sending ? (this.voice?.volume ?? 0) : 0;
  }

  /** `strength` goes from 0, which changes nothing, to 1. */
  reduceNoise(change: { wanted?: boolean; strength?: number }): void {
    Object.assign(this.denoise, change);
    this.applyDenoise();
  }

  private applyDenoise(): void {
    const { wanted, strength } = this.denoise;
    void this.voice?.clean(wanted ? strength : 0);
  }

  private update(): void {
    const raw = this.device.delivering;
    if (raw !== this.voice?.raw) {
      this.voice?.close();
      this.voice = raw && new Voice(raw, this.onChange);
      this.applyDenoise();
    }
    this.onChange();
  }
}
