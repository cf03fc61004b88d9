import { energyOf, volumeOf } from "../reports/volumeOf";
import type { Denoiser } from "./denoiser";

/** Noise reduction works with no other. */
const sampleRate = 48_000;
/** A good half second: the volume is asked for every half second, and must miss no short sound. */
const meteredSamples = 32_768;

let context: AudioContext | undefined;
let denoiser: Promise<Denoiser | undefined> | undefined;

/** One for the page's life, with one denoiser: browsers never free its memory. */
function openContext(): AudioContext {
  context ??= new AudioContext({ sampleRate });
  void context.resume();
  return context;
}

/** The sound of an open microphone: measured, and freed from noise if that is wanted. There is one at a time. */
export class Voice {
  private readonly context = openContext();
  private readonly source: AudioNode;
  private metered: AudioNode;
  private readonly meter = new AnalyserNode(this.context, { fftSize: meteredSamples });
  private cleaned: MediaStreamTrack | undefined;
  private isClosed = false;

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
    const resume = () => !this.isClosed && context.state === "suspended" && context.resume();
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
    if (strength > 0) denoiser ??= addDenoiser(this.context);
    const ready = await denoiser;
    if (this.isClosed) return;
    ready?.setStrength(strength);
    const used = strength > 0 ? ready : undefined;
    if (used) this.source.connect(used.input);
    this.cleaned = used?.track;
    this.metered.disconnect(this.meter);
    this.metered = used?.output ?? this.source;
    this.metered.connect(this.meter);
    this.onChange();
  }

  close(): void {
    this.isClosed = true;
    this.source.disconnect();
    this.context.onstatechange = null;
    void this.context.suspend();
  }
}

async function addDenoiser(context: AudioContext): Promise<Denoiser | undefined> {
  try {
    const { createDenoiser } = await import("./denoiser");
    return await createDenoiser(context);
  } catch (error) {
    console.error("The noise stays in:", error);
    // The next voice tries again.
    denoiser = undefined;
    return undefined;
  }
}
