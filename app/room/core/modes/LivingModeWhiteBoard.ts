import { OrientationUtil } from "../../../core/phone/OrientationUtil";
import { LivingModeWithoutVideos } from "./LivingModeWithoutVideos";

/** The shared whiteboard, which has buttons of its own. Afterwards the room stays on its side until the user turns it. */
export class LivingModeWhiteBoard extends LivingModeWithoutVideos {
  readonly kind = "whiteboard";
  override readonly needHover = false;

  override modeDidSet(): void {
    super.modeDidSet();
    OrientationUtil.setLandscapeOrientation();
  }
}
