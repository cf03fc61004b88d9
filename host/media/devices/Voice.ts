import { energyOf, volumeOf } from "../reports/volumeOf";
import type { Denoiser } from "./denoiser";

/** The only sample rate that the noise reduction supports. */
const sampleRate = 48_000;
/** A little over half a second: the volume is read every half second, and must include every short sound. */
const meteredSamples = 32_768;

let context: AudioContext | undefined;
let denoiser: Promise<Denoiser | undefined> | undefined;

/** One context and one denoiser for the life of the page: browsers never free their memory. */
function openContext(): AudioContext {
  context ??= new AudioContext({ sampleRate });
  void context.resume();
  return context;
}

/** The sound of an open microphone: measured and, if wanted, denoised. Only one exists at a time. */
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
    // Some browsers start audio only after a touch.
    const resume = () => !this.isClosed && context.state === "suspended" && context.resume();
    document.addEventListener("pointerup", resume, { once: true });
  }

  /** The denoised track if there is one, otherwise the raw one. */
  get track(): MediaStreamTrack {
    return (this.context.state === "running" && this.cleaned) || this.raw;
  }

  get volume(): number {
    const samples = new Float32Array(meteredSamples);
    this.meter.getFloatTimeDomainData(samples);
    return volumeOf(energyOf(samples, sampleRate));
  }

  /** How much noise is removed: from 0 (none) to 1 (all). */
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
