import { devices } from "../../app/platform/device/devices";
import { isScreenUid } from "../../protocol/uids";
import type { ValueMap } from "../../protocol/values";
import { Camera } from "./devices/Camera";
import { Microphone } from "./devices/Microphone";
import { MediaRoom } from "./MediaRoom";
import type { Emit } from "./RemoteStream";
import { Reports } from "./reports/Reports";
import { ScreenShare } from "./ScreenShare";
import type { Signalling } from "./Signalling";
import { SoundBoard } from "./SoundBoard";
import { cameraLimit } from "./sendLimits";
import { VideoBoard } from "./VideoBoard";
import type { Outgoing, Way } from "./ways/Way";

/**
 * In milliseconds after a reconnect. The app then has new member records, and needs to be told again whose video plays.
 */
const tellPlayingAfter = [1_000, 5_000];

const connectionStatus = { connecting: 0, connected: 1, lost: 2 };

/** Connects the user's devices, the meeting's media and the views that show them. */
export class MediaEngine {
  readonly camera = new Camera(
    () => this.publish(),
    () => this.emit("onLocalDeviceLost", { isAudio: false }),
  );
  readonly microphone = new Microphone(
    () => this.publish(),
    () => this.emit("onLocalDeviceLost", { isAudio: true }),
  );
  readonly sounds = new SoundBoard((isHeldBack) => this.emit("onRemoteAudioHeldBack", { isHeldBack }));
  readonly videos: VideoBoard;
  readonly reports: Reports;
  readonly screen: ScreenShare;
  private room: MediaRoom | undefined;
  private uid = "";
  private limit = cameraLimit(undefined);
  private mirrored = true;
  private wasSent = false;

  constructor(
    private readonly signalling: Signalling,
    readonly emit: Emit,
  ) {
    this.videos = new VideoBoard({
      changed: (uid) => this.way?.tellWish(uid),
      played: (uid, { width, height }) => emit("onRemoteVideoPlay", { uid, width, height }),
    });
    this.reports = new Reports({
      members: () => new Map([...(this.way?.connections ?? [])].filter(([uid]) => !isScreenUid(uid))),
      isHeard: (uid) => this.sounds.isHeard(uid),
      ownVolume: () => this.microphone.volume,
      emit,
    });
    this.screen = new ScreenShare(() => this.room, emit);
  }

  get isInRoom(): boolean {
    return this.room !== undefined;
  }

  /** Returns the service's code, or -1 if the user has left the room meanwhile. */
  async join(uid: string, roomName: string, token: string): Promise<number> {
    if (this.room) this.leave();
    const room = new MediaRoom(roomName, this.signalling, this);
    this.room = room;
    this.uid = uid;
    this.tellStatus("connecting");
    const code = await room.join(uid, token, () => this.outgoing);
    if (this.room !== room) return -1;
    this.emit("onSdkAuthResult", { result: code });
    if (code === 0) {
      this.tellStatus("connected");
      this.reports.tellQuality();
      this.publish();
    } else this.room = undefined;
    return code;
  }

  /** Ends everything at once, in any state. */
  leave(): void {
    this.screen.stop();
    this.camera.close();
    this.microphone.close();
    devices.closeUnused();
    this.reports.stop();
    this.sounds.forgetMutes();
    this.videos.forgetPauses();
    if (!this.room) return;
    this.room.close();
    this.room = undefined;
    this.emit("onLeaveRoomWithStats", {});
  }

  limitPicture(mode: number): void {
    this.limit = cameraLimit(mode);
    this.publish();
  }

  mirror(mirrored: boolean): void {
    this.mirrored = mirrored;
    this.publish();
  }

  /** An event from the service. */
  onEvent(name: string, data: ValueMap): void {
    this.room?.hear(name, data);
  }

  /** Signals are lost from now on; video and sound continue. */
  onLost(): void {
    if (!this.room) return;
    this.room.lost();
    this.reports.lose();
    this.tellStatus("lost");
  }

  async onReturn(others: readonly ValueMap[] | undefined): Promise<void> {
    const { room } = this;
    if (!room) return;
    this.tellStatus("connected");
    this.reports.find();
    for (const uid of await room.returned(others)) if (isScreenUid(uid)) this.screen.fail();
    for (const time of tellPlayingAfter) setTimeout(() => this.room === room && this.videos.tellPlaying(), time);
  }

  private get way(): Way | undefined {
    return this.room?.stream(this.uid)?.way;
  }

  private get outgoing(): Outgoing {
    const video = this.camera.isSent ? this.camera.picture : undefined;
    return { audio: this.microphone.sound ?? null, video: video ?? null, limit: this.limit };
  }

  /** After any change to the user's devices: updates the preview and tells the other members. */
  private publish(): void {
    const { camera, microphone } = this;
    this.videos.setOwnPicture(camera.isPreviewed ? camera.picture : undefined, this.mirrored && camera.facesUser);
    const video = camera.isSent;
    const size = video ? camera.size : { width: 0, height: 0 };
    this.room?.stream(this.uid)?.publish({ audio: microphone.sound !== undefined, video, ...size });
    if (video && !this.wasSent) this.emit("onFirstLocalVideoFrameSent", {});
    this.wasSent = video;
  }

  private tellStatus(status: keyof typeof connectionStatus): void {
    this.emit("onConnectionStatus", { type: connectionStatus[status] });
  }
}
