import { makeAutoObservable, observable } from "mobx";
import { isScreenUid, realUid } from "../../../../protocol/uids";
import type { UserInfos } from "../../../bridges/chatto/observers";
import type { RtcAudioVolumeInfo, VideoSize } from "../../../bridges/sonari/SonariEventHandler";
import { signedIn } from "../../../core/signedIn";
import { type MemberFacts, OnlineUser, standInName } from "./OnlineUser";
import { byName, onlineOrder, speakingOrder } from "./orderMembers";

/** Who is in the room, under which name, and what is heard and seen of him. */
export class RoomMembers {
  /** The own member: what the user may do here, what he asks for, and whether he is host. */
  readonly self: OnlineUser;

  /** What the engine says of each video's size. Shared screens have entries of their own. */
  readonly uidVideoSizeMap = observable.map<string, VideoSize>([], { deep: false });

  private readonly users = observable.map<string, OnlineUser>([], { deep: false });
  /** What was heard of somebody, perhaps before he was listed here. Shared screens have entries of their own. */
  private readonly heard = observable.map<string, Partial<MemberFacts>>([], { deep: false });
  /** Whose video runs, shared screens included. */
  private readonly videoUids = observable.set<string>();

  constructor({ nick = "", photo = "" } = {}) {
    const { uid } = signedIn;
    this.self = new OnlineUser(uid, {
      userName: nick || standInName(uid),
      userPortrait: photo,
      // Everything, until the server says otherwise.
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

  /** The uid of a shared screen finds whoever shares it. */
  getUser(uid: string): OnlineUser | undefined {
    return this.users.get(realUid(uid));
  }

  /** His name, his picture and his devices as last told: also of somebody who has left, and of a shared screen. */
  heardOf(uid: string): Partial<MemberFacts> {
    return this.heard.get(uid) ?? {};
  }

  /** The present name and picture of somebody who is here, or the last ones of somebody who has left. */
  profileOf(uid: string): Pick<MemberFacts, "userName" | "userPortrait"> {
    return this.getUser(uid) ?? { userName: standInName(uid), userPortrait: "", ...this.heard.get(uid) };
  }

  /** Whoever is here already stays as he is. */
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

  /** Nobody else is host from now on. */
  makeHost(uid: string): void {
    for (const member of this.users.values()) member.setHost(member.userId === uid);
  }

  /** Without a name he gets the one that everybody has at first; without a picture he keeps his. */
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
    this.hear(uid, { videoPlay: true });
  }

  setUserVideoSize(uid: string, size: VideoSize): void {
    this.uidVideoSizeMap.set(uid, size);
  }

  setUserNetworkStatus(uid: string, networkStatus: number): void {
    this.hear(uid, { networkStatus });
  }

  /** Comes twice a second with everybody who speaks. */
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
