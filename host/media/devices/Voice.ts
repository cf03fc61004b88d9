import { energyOf, volumeOf } from "../reports/volumeOf";
import type { Denoiser } from "./denoiser";

/** Noise reduction works with no other. */
const sampleRate = 48_000;
/** A good half second: the volume is asked for every half second, and must miss no short sound. */
const meteredSamples = 32_768;

/** The sound of an open microphone: measured, and freed from noise if that is wanted. */
export class Voice {
  private readonly context = new AudioContext({ sampleRate });
  private readonly source: AudioNode;
  private metered: AudioNode;
  private readonly meter = new AnalyserNode(this.context, { fftSize: meteredSamples });
  private denoiser: Promise<Denoiser | undefined> | undefined;
  private cleaned: MediaStreamTrack | undefined;

  constructor(
    readonly raw: MediaStreamTrack,
    private readonly onChange: () => void,
  ) {
    const { context } = this;
    this.source = context.createMediaStreamSource(new MediaStream([raw]));
    this.metered = this.source;
    this.source.connect(this.meter);
    context.onstatechange = onChange;
    // Without a touch some browsers let nothing run.
    const resume = () => context.state === "suspended" && context.resume();
    document.addEventListener("pointerup", resume, { once: true });
  }

  /** The raw track, as long as nothing better runs. */
  get track(): MediaStreamTrack {
    return (this.context.state === "running" && this.cleaned) || this.raw;
  }

  get volume(): number {
    const samples = new Float32Array(meteredSamples);
    this.meter.getFloatTimeDomainData(samples);
    return volumeOf(energyOf(samples, sampleRate));
  }

  /** How much of the noise goes: 0 is none, 1 is all. */
  async clean(strength: number): Promise<void> {
    if (strength > 0) this.denoiser ??= this.addDenoiser();
    const denoiser = await this.denoiser;
    denoiser?.setStrength(strength);
    const used = strength > 0 ? denoiser : undefined;
    this.cleaned = used?.track;
    this.metered.disconnect(this.meter);
    this.metered = used?.output ?? this.source;
    this.metered.connect(this.meter);
    this.onChange();
  }

  close(): void {
    void this.context.close();
  }

  private async addDenoiser(): Promise<Denoiser | undefined> {
    try {
      const { createDenoiser } = await import("./denoiser");
      const denoiser = await createDenoiser(this.context);
      this.source.connect(denoiser.input);
      return denoiser;
    } catch (error) {
      if (this.context.state !== "closed") console.error("The noise stays in:", error);
      return undefined;
    }
  }
}
