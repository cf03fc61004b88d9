import { makeAutoObservable } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { hasBits } from "../../../core/bits";
import { signedIn } from "../../../core/signedIn";

const nobody = "0";
const { MFWhiteboard, MFShareScreen, MFShareMedia } = MemberStatusFlag;
const kinds = [MFWhiteboard, MFShareScreen, MFShareMedia] as const;

/** Who shares what. Only one member can share at a time. */
export class RoomShare {
  shareUid = nobody;
  /** Bits of `MemberStatusFlag`: screen, whiteboard or media. */
  shareStatus = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "RoomShare", deep: false });
  }

  get isSharing(): boolean {
    return this.shareUid !== nobody;
  }

  /** What is shared, or `undefined` if nobody shares. */
  get kind(): (typeof kinds)[number] | undefined {
    return this.isSharing ? kinds.find((flag) => hasBits(this.shareStatus, flag)) : undefined;
  }

  get isSelfSharing(): boolean {
    return this.shareUid === signedIn.uid;
  }

  /** The user is watching another member's screen or media. */
  get isShareScreenModeAudience(): boolean {
    return !this.isSelfSharing && (this.kind === MFShareScreen || this.kind === MFShareMedia);
  }

  /** An end is ignored unless it comes from the member who shares. */
  updateShareStatus(shareStatus: number, uid: string, isShare: boolean): void {
    if (!isShare && uid !== this.shareUid) return;
    this.shareStatus = shareStatus;
    this.shareUid = isShare ? uid : nobody;
  }
}
