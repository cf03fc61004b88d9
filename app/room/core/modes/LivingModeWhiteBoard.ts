import { OrientationUtil } from "../../../core/phone/OrientationUtil";
import { LivingModeWithoutVideos } from "./LivingModeWithoutVideos";

/**
 * The shared whiteboard. It hides the room's bars, and restores them at the end. The room stays in landscape until the
 * user turns it.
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
