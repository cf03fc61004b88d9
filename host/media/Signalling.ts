import { isValueMap, type Value, type ValueMap } from "../../protocol/values";

/** What the others must know of a stream to show and play it. They go by this alone. */
export interface StreamState {
  audio: boolean;
  video: boolean;
  width: number;
  height: number;
}

/** The way to the others in the room. The service admits, relays and tells; pictures and sound go from browser to browser. */
export interface Signalling {
  call(method: "join" | "state" | "signal" | "leave", args: object): Promise<Value>;
  iceServers(): RTCIceServer[];
  /** Proves once who joins. */
  ticket(): Promise<string>;
}

export function readState({ audio, video, width, height }: ValueMap): StreamState {
  return { audio: audio === true, video: video === true, width: Number(width) || 0, height: Number(height) || 0 };
}

/**
 * What two browsers tell each other about one connection. `gen` names it; `wish` says whether the sender shows the
 * other's picture; `back` comes from somebody whom signals did not reach for a while.
 */
export type Signal =
  | { gen: string; sdp: { type: "offer" | "answer"; sdp: string }; wish: boolean; back: boolean }
  | { gen: string; wish: boolean; back: boolean }
  | { gen: string; candidate: RTCIceCandidateInit };

/** Nothing, if another browser sent what makes no sense. */
export function readSignal(data: Value | undefined): Signal | undefined {
  if (!isValueMap(data) || typeof data.gen !== "string") return undefined;
  const { gen, sdp, candidate } = data;
  if (isValueMap(candidate)) return { gen, candidate: candidate as RTCIceCandidateInit };
  if (typeof data.wish !== "boolean") return undefined;
  const signal = { gen, wish: data.wish, back: data.back === true };
  if (sdp === undefined) return signal;
  if (!isValueMap(sdp) || typeof sdp.sdp !== "string") return undefined;
  if (sdp.type !== "offer" && sdp.type !== "answer") return undefined;
  return { ...signal, sdp: { type: sdp.type, sdp: sdp.sdp } };
}
