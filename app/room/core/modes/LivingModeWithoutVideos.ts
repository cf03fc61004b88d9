import { PortixSonari } from "../../../bridges/sonari/PortixSonari";
import { unawaited } from "../../../core/log/KVLogger";
import { publishCamera } from "../ownDevices";
import type { CommonDataModel } from "../state/CommonDataModel";
import { LivingModeBase } from "./LivingModeBase";

/** A mode that shows no cameras, so no camera video is sent or received. */
export abstract class LivingModeWithoutVideos extends LivingModeBase {
  constructor(protected readonly dataModel: CommonDataModel) {
    super();
  }

  override modeDidSet(): void {
    this.letVideosTravel(false);
  }

  override modeDidFinished(): void {
    this.letVideosTravel(true);
  }

  private letVideosTravel(isCameraSeen: boolean): void {
    const { dataModel } = this;
    dataModel.change({ isCameraSeen });
    if (!dataModel.isCameraAlertShowing) unawaited(publishCamera(dataModel), "LivingMode");
    unawaited(PortixSonari.stopAllRemoteVideoStreams({ stopped: !isCameraSeen }), "LivingMode");
  }
}
