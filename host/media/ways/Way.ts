import type { Value } from "../../../protocol/values";
import type { MemberConnection } from "../reports/connectionStats";
import type { SendLimit } from "../sendLimits";

/** What one of the user's streams can send. Video is sent only while a member wants it. */
export interface Outgoing {
  audio: MediaStreamTrack | null;
  video: MediaStreamTrack | null;
  limit: SendLimit;
}

export interface Tracks {
  audio?: MediaStreamTrack;
  video?: MediaStreamTrack;
}

/** What a way needs from its room. Other members are identified by the uid of their stream. */
export interface Surroundings {
  iceServers(): RTCIceServer[];
  /** Whether the media server is an older one that mixes up the temporal layers of a video in several sizes. */
  mixesLayers(): boolean;
  /** Whether signals get through now. */
  online(): boolean;
  readonly others: ReadonlyMap<string, { readonly sends: { readonly audio: boolean; readonly video: boolean } }>;
  /** Whether the other's video is shown here. */
  shows(other: string): boolean;
  /** Without `to` it goes to the media server. */
  signal(data: object, to?: string): void;
  received(other: string, tracks: Tracks): void;
  /** The user's line has become too slow for any video, or fast enough again. */
  holdBackVideos(areHeldBack: boolean): void;
}

/** How one of the user's streams reaches the others: from browser to browser, or through a media server. */
export interface Way {
  readonly connections: ReadonlyMap<string, MemberConnection>;
  /**
   * The stream has joined, and `others` are already in the room. `down`: the name of the connection that a media server
   * offers because of the join.
   */
  begin(others: readonly string[], down?: string): void;
  /** Another stream has ended. */
  forget(other: string): void;
  receive(from: string, data: Value | undefined): void;
  /** The user's tracks or their limit have changed. */
  sendTracks(): void;
  /** The other's video may have been shown or hidden here. */
  tellWish(other: string): void;
  /** Signals get through again; some were lost. If the stream had to join again, `down` is set as for `begin`. */
  returned(down?: string): void;
  close(): void;
}
