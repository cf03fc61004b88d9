import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import type { LivingModeBase } from "../modes/LivingModeBase";
import { LivingModeMixin } from "../modes/LivingModeMixin";
import type { CommonDataModel } from "../state/CommonDataModel";

/** What is shared in one room, and what the room therefore shows. */
export class RoomSharing {
  constructor(
    private readonly dataModel: CommonDataModel,
    private readonly switchMode: (mode: LivingModeBase) => void,
  ) {}

  /** The own screen is being captured, or no longer. */
  onRecordScreen(_success: boolean): void {}

  switchToNormalMode(): void {
    this.switchMode(new LivingModeMixin());
  }

  stopOwnShare(): void {
    if (!this.dataModel.share.isSelfSharing) return;
    this.endOwnShare();
    this.switchToNormalMode();
  }

  /** Tells the meeting that the own share is over. */
  endOwnShare(): void {
    const { share, meetingId } = this.dataModel;
    if (!share.isSelfSharing) return;
    void RoomRequestModel.updateMeetingShareStatus({ meetingId, isStart: false, shareType: share.shareStatus });
  }
}
