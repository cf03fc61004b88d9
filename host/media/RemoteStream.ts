import { isScreenUid } from "../../protocol/uids";
import { fair } from "./reports/connectionStats";
import type { StreamState } from "./Signalling";
import type { SoundBoard } from "./SoundBoard";
import type { VideoBoard } from "./VideoBoard";
import type { Tracks } from "./ways/Way";

export type Emit = (event: string, data: object) => void;

/** Where the other members are shown and played. */
export interface Stage {
  videos: VideoBoard;
  sounds: SoundBoard;
  emit: Emit;
}

/** Another member's stream or shared screen. The app is told of each change once. */
export class RemoteStream {
  private state: StreamState = { audio: false, video: false, width: 0, height: 0 };
  private tracks: Tracks = {};

  constructor(
    readonly uid: string,
    private readonly stage: Stage,
  ) {
    stage.emit("onUserJoined", { uid });
    // Assume a fair network until it has been measured.
    if (!isScreenUid(uid)) stage.emit("onNetworkQuality", { uid, txQuality: 0, rxQuality: fair });
  }

  /** What the member claims to send. */
  get sends(): { readonly audio: boolean; readonly video: boolean } {
    return this.state;
  }

  /** Browsers do not report that a sender removed a track, so video and sound follow the announced state. */
  update(state: StreamState): void {
    const { uid, state: before } = this;
    const { audio, video, width, height } = state;
    const { emit } = this.stage;
    this.state = state;
    if (audio !== before.audio) emit("onRemoteAudioStopped", { uid, stopped: !audio });
    if (video !== before.video) emit("onRemoteVideoStopped", { uid, stopped: !video });
    const changedShape = width !== before.width || height !== before.height || !before.video;
    if (video && changedShape) emit("onVideoSizeChangedOfUid", { uid, width, height, rotation: 0 });
    this.show();
  }

  receive(tracks: Tracks): void {
    this.tracks = tracks;
    this.show();
  }

  /** `reason` 0: the member left, 1: the connection was lost. */
  end(reason: 0 | 1): void {
    const { uid } = this;
    const { emit } = this.stage;
    emit("onRemoteAudioStopped", { uid, stopped: true });
    emit("onRemoteVideoStopped", { uid, stopped: true });
    emit("onUserOffline", { uid, reason });
    this.close();
  }

  close(): void {
    this.stage.videos.setPicture(this.uid, undefined);
    this.stage.sounds.remove(this.uid);
  }

  private show(): void {
    const { uid, state, tracks, stage } = this;
    stage.videos.setPicture(uid, { track: tracks.video, on: state.video });
    stage.sounds.setVoice(uid, tracks.audio, state.audio);
  }
}
