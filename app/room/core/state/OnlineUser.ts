import { makeAutoObservable } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { hasBits, withBits } from "../../../core/bits";
import { signedIn } from "../../../core/signedIn";
import { getLocale } from "../../../core/texts/KVLocale";
import { type Device, deviceBits } from "./Device";
import type { Fields } from "./Fields";

export type MemberFacts = Fields<OnlineUser>;

/** The name shown for a member without one. Each app shows it in its own language. */
export const standInName = (uid: string) => getLocale("Meeting_user", uid);

/** One member of the open room. All lists share the same object, so a change shows everywhere. */
export class OnlineUser {
  readonly isSelf: boolean;
  userName = "default";
  /** The URL of his picture. */
  userPortrait = "";
  /** Bits of `MemberStatusFlag`: what he is allowed to use. */
  authority = 0;
  /** 1 host, 4 audio only. */
  roleType = 0;
  /** 1 joined by phone. */
  memberType = 0;
  /** Bits of `MemberStatusFlag`: what he shares. For the user himself, on joining, also which devices start. */
  memberFStatus = 0;
  /** What he asks the host for: 1 microphone, 2 camera. */
  sysNoteFlag = 0;
  /** By the server's clock, as in "2024-05-31 09:30:00". */
  joinTime = "";
  isAudioOff = true;
  isVideoOff = true;
  /** The first frame of his video has been drawn. */
  videoPlay = false;
  /** 1 good, anything else poor. Good until it is measured. */
  networkStatus = 1;
  volume = 0;

  constructor(
    readonly userId: string,
    facts: Partial<MemberFacts> = {},
  ) {
    this.isSelf = userId === signedIn.uid;
    Object.assign(this, facts);
    makeAutoObservable(this, {}, { name: "OnlineUserBase", deep: false });
  }

  get hasAudioAuth(): boolean {
    return this.may("microphone");
  }

  get hasVideoAuth(): boolean {
    return this.may("camera");
  }

  get hasPresentationAuth(): boolean {
    const { MFShareScreen, MFShareMedia, MFWhiteboard } = MemberStatusFlag;
    return [MFShareScreen, MFShareMedia, MFWhiteboard].some((flag) => this.hasAuthority(flag));
  }

  get isHost(): boolean {
    return hasBits(this.roleType, 1);
  }

  get isOnlyAudioUser(): boolean {
    return hasBits(this.roleType, 4);
  }

  get isPhoneUser(): boolean {
    return this.memberType === 1;
  }

  get canUseNetwork(): boolean {
    return this.networkStatus === 1;
  }

  get isRequestingMic(): boolean {
    return this.asksFor("microphone");
  }

  get isRequestingCamera(): boolean {
    return this.asksFor("camera");
  }

  /** He may use the device without asking the host. */
  may(device: Device): boolean {
    return this.hasAuthority(deviceBits[device]);
  }

  /** He waits for the host to let him use the device. */
  asksFor(device: Device): boolean {
    return hasBits(this.sysNoteFlag, deviceBits[device]);
  }

  hasAuthority(flag: MemberStatusFlag): boolean {
    return hasBits(this.authority, flag);
  }

  change(facts: Partial<MemberFacts>): void {
    Object.assign(this, facts);
    // A member with a right no longer asks for it. Rights and requests use the same bits.
    this.sysNoteFlag = withBits(this.sysNoteFlag, this.authority, false);
  }

  giveAuthority(flag: MemberStatusFlag): void {
    this.change({ authority: withBits(this.authority, flag) });
  }

  banAuthority(flag: MemberStatusFlag): void {
    this.change({ authority: withBits(this.authority, flag, false) });
  }

  setHost(isHost: boolean): void {
    this.change({ roleType: withBits(this.roleType, 1, isHost) });
  }
}
