import { Device } from "./Device";
import { Voice } from "./Voice";

/** The microphone stays open from its first use to the end of the meeting, so that unmuting takes no time. */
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

  /** Returns whether the microphone is open. */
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

  /** The track that is sent, if any. */
  get sound(): MediaStreamTrack | undefined {
    return this.sending ? this.voice?.track : undefined;
  }

  get volume(): number {
    return this.sending ? (this.voice?.volume ?? 0) : 0;
  }

  /** `strength`: from 0 (no effect) to 1. */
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
