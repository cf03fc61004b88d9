import { makeAutoObservable, observable } from "mobx";
import { isScreenUid, realUid } from "../../../../protocol/uids";
import type { UserInfos } from "../../../bridges/chatto/observers";
import type { RtcAudioVolumeInfo, VideoSize } from "../../../bridges/sonari/SonariEventHandler";
import { signedIn } from "../../../core/signedIn";
import { type MemberFacts, OnlineUser, standInName } from "./OnlineUser";
import { byName, onlineOrder, speakingOrder } from "./orderMembers";

/** The members of the room, with their names and the state of their sound and video. */
export class RoomMembers {
  /** The user himself, as a member. */
  readonly self: OnlineUser;

  /** The size of each video, from the engine. Shared screens have their own entries. */
  readonly uidVideoSizeMap = observable.map<string, VideoSize>([], { deep: false });

  private readonly users = observable.map<string, OnlineUser>([], { deep: false });
  /** What is known about each uid, perhaps from before he was in the list. Shared screens have their own entries. */
  private readonly heard = observable.map<string, Partial<MemberFacts>>([], { deep: false });
  /** The uids with a running video, including shared screens. */
  private readonly videoUids = observable.set<string>();
  /** The user's line is too slow for any video. */
  private areVideosHeldBack = false;

  constructor({ nick = "", photo = "" } = {}) {
    const { uid } = signedIn;
    this.self = new OnlineUser(uid, {
      userName: nick || standInName(uid),
      userPortrait: photo,
      // All rights, until the server sends the real ones.
      authority: 0x7fff,
    });
    this.users.set(uid, this.self);
    makeAutoObservable(this, {}, { name: "RoomMembers", deep: false });
  }

  get onlineList(): readonly OnlineUser[] {
    return onlineOrder(this.named);
  }

  /** Those who may speak. */
  get speakingList(): readonly OnlineUser[] {
    return speakingOrder(this.named);
  }

  get hostUser(): OnlineUser | undefined {
    return this.named.findLast(({ isHost }) => isHost);
  }

  get videoCount(): number {
    return this.videoUids.size;
  }

  /** Others send video, but the user's line is too slow for it. */
  get isVideoMissing(): boolean {
    return this.areVideosHeldBack && [...this.videoUids].some((uid) => realUid(uid) !== this.self.userId);
  }

  /** For the uid of a shared screen, returns the member who shares it. */
  getUser(uid: string): OnlineUser | undefined {
    return this.users.get(realUid(uid));
  }

  /** The last known name, picture and devices, also of members who have left and of shared screens. */
  heardOf(uid: string): Partial<MemberFacts> {
    return this.heard.get(uid) ?? {};
  }

  /** A member's current name and picture, or the last known ones if he has left. */
  profileOf(uid: string): Pick<MemberFacts, "userName" | "userPortrait"> {
    return this.getUser(uid) ?? { userName: standInName(uid), userPortrait: "", ...this.heard.get(uid) };
  }

  /** A member who is already here is not changed. */
  add(uid: string): OnlineUser {
    const known = this.users.get(uid);
    if (known) return known;
    const user = new OnlineUser(uid, { userName: standInName(uid), ...this.heard.get(uid) });
    this.users.set(uid, user);
    return user;
  }

  remove(uid: string): void {
    if (uid !== this.self.userId) this.users.delete(uid);
  }

  /** Makes this member the only host. */
  makeHost(uid: string): void {
    for (const member of this.users.values()) member.setHost(member.userId === uid);
  }

  /** Without a name he gets the stand-in name; without a picture he keeps his last one. */
  setUserInfo(uid: string, { nick, photo }: UserInfos): void {
    this.hear(uid, { userName: nick?.trim() || standInName(uid), ...(photo && { userPortrait: photo }) });
  }

  setUserAudioStop(uid: string, isAudioOff: boolean): void {
    this.hear(uid, { isAudioOff });
  }

  setUserVideoStop(uid: string, isVideoOff: boolean): void {
    this.hear(uid, isVideoOff ? { isVideoOff, videoPlay: false } : { isVideoOff });
    if (isVideoOff) this.videoUids.delete(uid);
    else this.videoUids.add(uid);
  }

  setUserVideoPlay(uid: string): void {
    // A last frame may still come.
    if (!this.areVideosHeldBack) this.hear(uid, { videoPlay: true });
  }

  /** The members are shown as if their cameras were off, until the first frame after the pause. */
  holdBackVideos(areHeldBack: boolean): void {
    this.areVideosHeldBack = areHeldBack;
    if (areHeldBack) for (const uid of this.videoUids) this.hear(uid, { videoPlay: false });
  }

  setUserVideoSize(uid: string, size: VideoSize): void {
    this.uidVideoSizeMap.set(uid, size);
  }

  setUserNetworkStatus(uid: string, networkStatus: number): void {
    this.hear(uid, { networkStatus });
  }

  /** Called twice a second with everybody who speaks. */
  setVolume(speakers: readonly Pick<RtcAudioVolumeInfo, "uid" | "volume">[]): void {
    for (const { uid, volume } of speakers) {
      const user = this.users.get(uid);
      if (user) user.volume = volume;
    }
  }

  private get named(): readonly OnlineUser[] {
    return byName(this.users.values());
  }

  private hear(uid: string, facts: Partial<MemberFacts>): void {
    this.heard.set(uid, { ...this.heard.get(uid), ...facts });
    if (!isScreenUid(uid)) this.users.get(uid)?.change(facts);
  }
}
