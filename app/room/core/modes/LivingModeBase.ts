/** What the room shows. The page has a view for each. */
export type ModeKind = "normal" | "presentation" | "screenShare" | "whiteboard";

/** The room has one mode at a time, and each change creates a new one. A mode knows its kind, but no view. */
export abstract class LivingModeBase {
  abstract readonly kind: ModeKind;
  /** Whether new chat lines are shown over the video. */
  readonly needIMPopupWindow: boolean = true;

  /** Called when the room enters this mode. */
  modeDidSet(): void {}

  /** Called when the room leaves this mode. */
  modeDidFinished(): void {}
}
