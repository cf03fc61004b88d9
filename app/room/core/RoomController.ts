import { action, makeObservable, observableRef } from "mobx";
import type { RoomFacts } from "../../core/navigation/doors";
import type { PageStack } from "../../core/navigation/PageStack";
import type { LivingModeBase } from "./modes/LivingModeBase";
import { LivingModeMixin } from "./modes/LivingModeMixin";
import { CommonDataModel } from "./state/CommonDataModel";
import type { OnlineUser } from "./state/OnlineUser";

/** What the room has to ask and to say in dialogs. The page has the views for it. */
export interface RoomDialogs {
  /** Whether the camera may start. One of the answers comes when the dialog has closed. */
  askForCamera(answers: { onCancel: () => void; onConfirm: () => void }): void;
}

/**
 * Runs one open room, from the way in to the way out. The router makes it with the room's page and disposes of it with
 * that page.
 */
export class RoomController {
  readonly dataModel: CommonDataModel;
  livingMode: LivingModeBase;

  constructor(
    readonly facts: RoomFacts,
    /** The room's own stack, where its dialogs and sheets open. */
    readonly context: PageStack,
    readonly dialogs: RoomDialogs,
  ) {
    this.dataModel = new CommonDataModel(facts);
    this.livingMode = new LivingModeMixin(this.dataModel);
    makeObservable(this, { livingMode: observableRef, switchMode: action }, { name: "RoomController" });
  }

  switchMode(mode: LivingModeBase): void {
    this.livingMode = mode;
  }

  /** Shows the bars if they are hidden, and hides them if they are shown. */
  toggleHover(): void {
    this.dataModel.change({ isHoverShowing: !this.dataModel.isHoverShowing });
  }

  /** Opens what the user may do with a member, or with himself. */
  onMoreActionTap(_member: OnlineUser): void {}

  /** Asks whether to leave; a host may also end the meeting. */
  onCloseAlertShow(): void {}

  /** Leaves the room's page, and the room with it. Whatever ends the room comes by here; only the first call counts. */
  async leaveRoomUI(): Promise<void> {}

  /** The page has left its stack. */
  dispose(): void {}
}
