import { isValueMap, type Value } from "../../../protocol/values";

/**
 * What two browsers tell each other about one connection. `gen`: its id. `wish`: whether the sender shows the other's
 * video. `back`: the sender has just got signals again after a break.
 */
export type Signal =
  | { gen: string; sdp: { type: "offer" | "answer"; sdp: string }; wish: boolean; back: boolean }
  | { gen: string; wish: boolean; back: boolean }
  | { gen: string; candidate: RTCIceCandidateInit };

/** Undefined if the signal is malformed. */
export function readSignal(data: Value | undefined): Signal | undefined {
  if (!isValueMap(data) || typeof data.gen !== "string") return undefined;
  const { gen, sdp, candidate } = data;
  if (isValueMap(candidate)) return { gen, candidate: candidate as RTCIceCandidateInit };
  if (typeof data.wish !== "boolean") return undefined;
  const signal = { gen, wish: data.wish, back: data.back === true };
  if (sdp === undefined) return signal;
  if (!isValueMap(sdp) || typeof sdp.sdp !== "string") return undefined;
  if (sdp.type !== "offer" && sdp.type !== "answer") return undefined;
  // Each part gets the user's sound or picture: a script could make his browser send the same one a hundred times.
  if ((sdp.sdp.match(/^m=(audio|video)/gm) ?? []).length > 2) return undefined;
  return { ...signal, sdp: { type: sdp.type, sdp: sdp.sdp } };
}
