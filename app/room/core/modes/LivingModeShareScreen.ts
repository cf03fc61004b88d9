import { screenUid } from "../../../../protocol/uids";
import { AndroidScreenRecord } from "../../../bridges/sonari/AndroidScreenRecord";
import { ReplayKit } from "../../../bridges/sonari/ReplayKit";
import { KVConfig } from "../../../core/KVConfig";
import { KVToast } from "../../../core/KVToast";
import { KVLogger } from "../../../core/log/KVLogger";
import { getLocale } from "../../../core/texts/KVLocale";
import { isIOS } from "../../../platform/device/platformKind";
import type { CommonDataModel } from "../state/CommonDataModel";
import { LivingModeWithoutVideos } from "./LivingModeWithoutVideos";
import { ShareScreenViewModel } from "./ShareScreenViewModel";

/** The user shares his screen, which is sent as a second stream. */
export class LivingModeShareScreen extends LivingModeWithoutVideos {
  readonly kind = "screenShare";
  override readonly needIMPopupWindow = false;
  readonly viewModel = new ShareScreenViewModel();
  private isOver = false;

  constructor(
    dataModel: CommonDataModel,
    /** For the media room. */
    private readonly ticket: Promise<string | undefined> | undefined,
    /** Called when the screen cannot be sent. */
    private readonly onFailed: () => void,
  ) {
    super(dataModel);
  }

  override modeDidSet(): void {
    super.modeDidSet();
    this.publish().catch((error) => {
      KVLogger.logError(`The screen is not shared: ${error}`, "LivingModeShareScreen");
      if (this.isOver) return;
      KVToast.show(getLocale("Share_fail"));
      this.onFailed();
    });
  }

  override modeDidFinished(): void {
    this.isOver = true;
    this.viewModel.stopLooking();
    super.modeDidFinished();
  }

  private async publish(): Promise<void> {
    const token = await this.ticket;
    if (this.isOver) return;
    if (!token) throw new Error("There is no ticket to the media room");
    const { roomId, self } = this.dataModel;
    const uid = screenUid(self.userId);
    const sceneId = KVConfig.getSonariShareScreenSceneId();
    if (!isIOS()) {
      const code = await AndroidScreenRecord.startScreenRecord({ token, roomId, uid, sceneId });
      if (code !== 0) throw new Error(`The media room answered ${code}`);
      return;
    }
    const values = { appId: KVConfig.getAppID(), uid, token, roomId, sceneId: String(sceneId), isScreenPushReady: "0" };
    const groupId = KVConfig.getIOSAppGroup();
    await Promise.all(Object.entries(values).map(([key, value]) => ReplayKit.setUploadConfig({ groupId, key, value })));
    if (!this.isOver) this.viewModel.checkIsReady();
  }
}
