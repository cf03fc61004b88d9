import { isValueMap, type Value } from "../../../protocol/values";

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
