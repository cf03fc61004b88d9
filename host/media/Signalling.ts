import type { Value, ValueMap } from "../../protocol/values";

/** What the others must know of a stream to show and play it. They go by this alone. */
export interface StreamState {
  audio: boolean;
  video: boolean;
  width: number;
  height: number;
}

/** The way to the service, which admits, relays and tells. */
export interface Signalling {
  call(method: "join" | "state" | "signal" | "leave", args: object): Promise<Value>;
  iceServers(): RTCIceServer[];
  /** Proves once who joins. */
  ticket(): Promise<string>;
}

export function readState({ audio, video, width, height }: ValueMap): StreamState {
  return { audio: audio === true, video: video === true, width: Number(width) || 0, height: Number(height) || 0 };
}
