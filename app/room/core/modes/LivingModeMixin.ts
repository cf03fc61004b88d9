import { RtcNetworkQuality } from "../../../bridges/sonari/SonariEventHandler";
import { LivingModeBase } from "./LivingModeBase";

/** The grid of members. A room begins with it, and returns to it after each share. */
export class LivingModeMixin extends LivingModeBase {
  readonly kind = "normal";

  /** What somebody sends matters to all others, so it is judged more strictly than what he receives. */
  onNetworkQuality(
    uid: string,
    { txQuality, rxQuality }: { txQuality: RtcNetworkQuality; rxQuality: RtcNetworkQuality },
  ) {
    const isPoor = rxQuality >= RtcNetworkQuality.VBAD || txQuality >= RtcNetworkQuality.BAD;
    const { members, self } = this.dataModel;
    members.setUserNetworkStatus(uid === "0" ? self.userId : uid, isPoor ? 0 : 1);
  }
}
