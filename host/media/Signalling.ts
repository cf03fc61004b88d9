import type { Value, ValueMap } from "../../protocol/values";

/** What the others need to know to show and play a stream. They rely on this alone. */
export interface StreamState {
  audio: boolean;
  video: boolean;
  width: number;
  height: number;
}

/** The connection to the service, which admits members and forwards signals. */
export interface Signalling {
  call(method: "join" | "state" | "signal" | "leave", args: object): Promise<Value>;
  /** A one-time proof of who joins. */
  ticket(): Promise<string>;
}

export function readState({ audio, video, width, height }: ValueMap): StreamState {
  return { audio: audio === true, video: video === true, width: Number(width) || 0, height: Number(height) || 0 };
}
