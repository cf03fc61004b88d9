import { allowZoom } from "../../../platform/frame/fullScreen";
import { LivingModeBase } from "./LivingModeBase";

/** Another member's screen or media, with the members in a strip below. On a phone, it can only be read in pieces. */
export class LivingModePresentation extends LivingModeBase {
  readonly kind = "presentation";

  override modeDidSet(): void {
    allowZoom(true);
  }

  override modeDidFinished(): void {
    allowZoom(false);
  }
}
