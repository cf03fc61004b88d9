import { LivingModeBase } from "./LivingModeBase";

/** The grid of members. A room starts with it, and returns to it after each share. */
export class LivingModeMixin extends LivingModeBase {
  readonly kind = "normal";
}
