import { makeAutoObservable } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { hasBits } from "../../../core/bits";
import { type Device, deviceBits } from "./Device";
import type { RoomMembers } from "./RoomMembers";

const { MFAudio, MFVideo } = MemberStatusFlag;

/** Which rights a change for everybody affected. */
export interface KVAllAuthInfo {
  isAudioChanged: boolean;
  isVideoChanged: boolean;
}

/** What the host allows everybody. */
export class RoomRights {
  /** Bits of `MemberStatusFlag`: the devices that members may use without asking. */
  allFAuthority: number = MFAudio | MFVideo;

  constructor(private readonly members: RoomMembers) {
    makeAutoObservable(this, {}, { name: "RoomRights", deep: false });
  }

  get allowAudio(): boolean {
    return this.allows("microphone");
  }

  get allowVideo(): boolean {
    return this.allows("camera");
  }

  allows(device: Device): boolean {
    return hasBits(this.allFAuthority, deviceBits[device]);
  }

  /** The host decides whose video is shown, and in which order. */
  get isVideoControl(): boolean {
    return !this.allowVideo;
  }

  /** Sets only this value: the members' own rights are already up to date. */
  load(authority: number): void {
    this.allFAuthority = authority;
  }

  /** Takes newly forbidden rights from everybody but the host. The server gives back those that are allowed again. */
  setAllFAthority(authority: number): KVAllAuthInfo {
    const changed = authority ^ this.allFAuthority;
    const forbidden = changed & ~authority & (MFAudio | MFVideo);
    this.allFAuthority = authority;
    if (forbidden) for (const member of this.members.onlineList) if (!member.isHost) member.banAuthority(forbidden);
    return { isAudioChanged: hasBits(changed, MFAudio), isVideoChanged: hasBits(changed, MFVideo) };
  }
}
