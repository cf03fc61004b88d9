import { OrientationUtil } from "../../../core/phone/OrientationUtil";
import { LivingModeWithoutVideos } from "./LivingModeWithoutVideos";

/**
 * The shared whiteboard. It begins without the room's bars, which are afterwards as they were before. The room stays on
 * its side until the user turns it.
 */
export class LivingModeWhiteBoard extends LivingModeWithoutVideos {
  readonly kind = "whiteboard";
  private readonly hadBars = this.dataModel.isHoverShowing;

  override modeDidSet(): void {
    super.modeDidSet();
    this.dataModel.change({ isHoverShowing: false });
    OrientationUtil.setLandscapeOrientation();
  }

  override modeDidFinished(): void {
    this.dataModel.change({ isHoverShowing: this.hadBars });
    super.modeDidFinished();
  }
}
