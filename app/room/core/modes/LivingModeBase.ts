import { PortixSonari } from "../../../bridges/sonari/PortixSonari";
import type { SonariEventHandler } from "../../../bridges/sonari/SonariEventHandler";
import { KVLogger, unawaited } from "../../../core/KVLogger";
import { stopScreenRecord } from "../../../core/phone/stopScreenRecord";
import type { CommonDataModel } from "../state/CommonDataModel";

/** What the room shows. The page has a view for each. */
export type ModeKind = "normal" | "presentation" | "screenShare" | "whiteboard";

const tag = "LivingModeBase";

/**
 * A room is in one mode at a time. The mode decides which pictures travel, and tells the room's state what the media
 * room says. It knows its kind and no view.
 */
export abstract class LivingModeBase implements SonariEventHandler {
  abstract readonly kind: ModeKind;
  /** Whether the room's bars can be called up. */
  readonly needHover: boolean = true;
  /** Whether chat lines fly over the picture. */
  readonly needIMPopupWindow: boolean = true;

  constructor(readonly dataModel: CommonDataModel) {}

  register(): void {
    KVLogger.logInfo(`LivingModeBase life add : ${this.kind}`, tag);
    PortixSonari.addEventHandler(this);
  }

  unregister(): void {
    KVLogger.logInfo(`LivingModeBase life remove : ${this.kind}`, tag);
    PortixSonari.removeEventHandler(this);
  }

  /** The mode has become the room's. */
  modeDidSet(): void {}

  /** Another mode has taken its place. */
  modeDidFinished(): void {}

  /** Prepares the engine for a meeting. */
  setConfig(): void {}

  /** Answers the engine's code: 0 is a success. */
  joinRoom(given: { token: string; roomName: string; uid: string }): Promise<number> {
    return PortixSonari.joinRoom(given);
  }

  onJoinRoomSuccess(_uid: string, _roomName: string): void {
    this.dataModel.change({ hasJoinedMedia: true });
    this.pushLocalStream();
  }

  /** Sends or withholds the own sound and picture, as the own devices say. Before the media are joined nothing happens. */
  pushLocalStream(): void {}

  /** Comes in any state, also while the join is under way. Each step runs, whatever became of the one before. */
  leaveRoom(): void {
    stopScreenRecord();
    unawaited(PortixSonari.leaveRoom(), tag);
  }
}
