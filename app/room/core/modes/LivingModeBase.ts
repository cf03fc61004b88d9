/** What the room shows. The page has a view for each. */
export type ModeKind = "normal" | "presentation" | "screenShare" | "whiteboard";

/** A room is in one mode at a time. It knows its kind and no view, and outlives no change of the mode. */
export abstract class LivingModeBase {
  abstract readonly kind: ModeKind;
  /** Whether chat lines fly over the picture. */
  readonly needIMPopupWindow: boolean = true;

  /** The mode has become the room's. */
  modeDidSet(): void {}

  /** Another mode has taken its place. */
  modeDidFinished(): void {}
}
