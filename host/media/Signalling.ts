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

/** What two browsers tell each other about one connection. `gen` names the connection, `back` comes from somebody whom signals did not reach for a while. */
export type Signal = { gen: string; back?: boolean } & (
  | { sdp: { type: "offer" | "answer"; sdp: string } }
  | { candidate: RTCIceCandidateInit }
  | { wish: boolean }
);

/** Nothing, if another browser sent what makes no sense. */
export function readSignal(data: Value | undefined): Signal | undefined {
  if (!isValueMap(data) || typeof data.gen !== "string") return undefined;
  const { sdp, candidate, wish } = data;
  const named = { gen: data.gen, back: data.back === true };
  if (typeof wish === "boolean") return { ...named, wish };
  if (isValueMap(candidate)) return { ...named, candidate: candidate as RTCIceCandidateInit };
  if (!isValueMap(sdp) || typeof sdp.sdp !== "string") return undefined;
  if (sdp.type !== "offer" && sdp.type !== "answer") return undefined;
  return { ...named, sdp: { type: sdp.type, sdp: sdp.sdp } };
}
