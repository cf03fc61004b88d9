import { LivingModeBase } from "./LivingModeBase";

/** Another member's screen or media, with the members in a strip below. */
export class LivingModePresentation extends LivingModeBase {
  readonly kind = "presentation";
}
