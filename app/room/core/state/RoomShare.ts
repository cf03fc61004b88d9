import { action, computed, makeObservable, observable } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { hasBits } from "../../../core/bits";
import { signedIn } from "../../../core/signedIn";

const nobody = "0";

/** Who shares what. One member at a time does. */
export class RoomShare {
  shareUid = nobody;
  /** Bits of `MemberStatusFlag`: screen, whiteboard or media. */
  shareStatus = 0;

  constructor() {
    makeObservable(
      this,
      { shareUid: observable, shareStatus: observable, isSharing: computed, updateShareStatus: action },
      { name: "RoomShare" },
    );
  }

  get isSharing(): boolean {
    return this.shareUid !== nobody;
  }

  get isSelfSharing(): boolean {
    return this.shareUid === signedIn.uid;
  }

  /** Somebody else's screen is to be seen. */
  get isShareScreenModeAudience(): boolean {
    return this.isSharing && !this.isSelfSharing && hasBits(this.shareStatus, MemberStatusFlag.MFShareScreen);
  }

  /** Only whoever shares can end it. */
  updateShareStatus(shareStatus: number, uid: string, isShare: boolean): void {
    if (!isShare && uid !== this.shareUid) return;
    this.shareStatus = shareStatus;
    this.shareUid = isShare ? uid : nobody;
  }
}
