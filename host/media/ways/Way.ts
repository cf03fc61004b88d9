import type { Value } from "../../../protocol/values";
import type { Reach } from "../reports/connectionStats";
import type { SendLimit } from "../sendLimits";

/** What an own stream has to give. A picture goes out only while somebody wishes it. */
export interface Outgoing {
  audio: MediaStreamTrack | null;
  video: MediaStreamTrack | null;
  limit: SendLimit;
}

export interface Tracks {
  audio?: MediaStreamTrack;
  video?: MediaStreamTrack;
}

/** What a way needs of the room around it. Others are named by the uid of their stream. */
export interface Surroundings {
  iceServers(): RTCIceServer[];
  /** Whether signals get through just now. */
  online(): boolean;
  readonly others: ReadonlyMap<string, { readonly sends: { readonly audio: boolean; readonly video: boolean } }>;
  /** Whether the other's picture is to be seen here. */
  shows(other: string): boolean;
  /** Without a receiver it is for the media server. */
  signal(data: object, to?: string): void;
  received(other: string, tracks: Tracks): void;
}

/** How an own stream reaches the others: from browser to browser, or through a media server. */
export interface Way {
  readonly reaches: ReadonlyMap<string, Reach>;
  /** The stream has joined those who are here. */
  begin(others: readonly string[]): void;
  /** Another stream has ended. */
  forget(other: string): void;
  receive(from: string, data: Value | undefined): void;
  /** The own tracks or their limit have changed. */
  sendTracks(): void;
  /** It may have changed whether the other's picture is to be seen here. */
  tellWish(other: string): void;
  /** Signals get through again. Some were lost. `isNew`: the service has taken the stream in anew. */
  returned(isNew: boolean): void;
  close(): void;
}
