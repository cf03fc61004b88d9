import { makeAutoObservable } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { hasBits } from "../../../core/bits";
import { type Device, deviceBits } from "./Device";
import type { RoomMembers } from "./RoomMembers";

const { MFAudio, MFVideo } = MemberStatusFlag;

/** What a change of everybody's rights did. */
export interface KVAllAuthInfo {
  isAudioChanged: boolean;
  isVideoChanged: boolean;
}

/** What the host lets everybody do. */
export class RoomRights {
  /** Bits of `MemberStatusFlag`: which devices members may use by themselves. */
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

  /** The host decides who is seen, and in which order. */
  get isVideoControl(): boolean {
    return !this.allowVideo;
  }

  /** What already stands in each member's rights. */
  load(authority: number): void {
    this.allFAuthority = authority;
  }

  /** Takes from everybody but the host what was just forbidden. What was allowed again is given back by the server. */
  setAllFAthority(authority: number): KVAllAuthInfo {
    const changed = authority ^ this.allFAuthority;
    const forbidden = changed & ~authority & (MFAudio | MFVideo);
    this.allFAuthority = authority;
    if (forbidden) for (const member of this.members.onlineList) if (!member.isHost) member.banAuthority(forbidden);
    return { isAudioChanged: hasBits(changed, MFAudio), isVideoChanged: hasBits(changed, MFVideo) };
  }
}
