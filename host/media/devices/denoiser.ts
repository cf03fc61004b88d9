import { loadRnnoise, RnnoiseWorkletNode } from "@sapphi-red/web-noise-suppressor";
import wasm from "@sapphi-red/web-noise-suppressor/rnnoise.wasm?url";
import simdWasm from "@sapphi-red/web-noise-suppressor/rnnoise_simd.wasm?url";
import worklet from "@sapphi-red/web-noise-suppressor/rnnoiseWorklet.js?url";
import { fetchFile } from "../../../app/platform/parts/fetchFile";

/** How much later denoised sound comes than raw sound. */
const delayInSamples = 992;

/** Removes noise from a voice, fully or in part. */
export interface Denoiser {
  input: AudioNode;
  output: AudioNode;
  /** The output, ready to be sent. */
  track: MediaStreamTrack | undefined;
  /** From 0 (no effect) to 1. */
  setStrength(strength: number): void;
}

export async function createDenoiser(context: AudioContext): Promise<Denoiser> {
  const [wasmBinary] = await Promise.all([
    loadRnnoise({ url: wasm, simdUrl: simdWasm }),
    fetchFile(worklet).then(() => context.audioWorklet.addModule(worklet)),
  ]);
  const cleaner = new RnnoiseWorkletNode(context, { wasmBinary, maxChannels: 1 });
  const delay = new DelayNode(context, { delayTime: delayInSamples / context.sampleRate });
  const input = new GainNode(context);
  const cleaned = new GainNode(context);
  const raw = new GainNode(context);
  const output = new GainNode(context);
  const sent = new MediaStreamAudioDestinationNode(context);
  input.connect(cleaner).connect(cleaned).connect(output);
  input.connect(delay).connect(raw).connect(output);
  output.connect(sent);
  // With a second channel anywhere, half of the voice would get lost.
  for (const node of [input, cleaner, delay, output, sent]) {
    Object.assign(node, { channelCount: 1, channelCountMode: "explicit" });
  }
  return {
    input,
    output,
    track: sent.stream.getAudioTracks()[0],
    setStrength(strength) {
      cleaned.gain.value = strength;
      raw.gain.value = 1 - strength;
    },
  };
}
