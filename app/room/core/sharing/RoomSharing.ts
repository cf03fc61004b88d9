import { action, compareStructural, makeAutoObservable, reaction } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { AndroidScreenRecord } from "../../../bridges/sonari/AndroidScreenRecord";
import { KVToast } from "../../../core/KVToast";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { stopScreenRecord } from "../../../core/phone/stopScreenRecord";
import { getLocale } from "../../../core/texts/KVLocale";
import { cannotCapture } from "../../../platform/device/canCaptureScreen";
import { isIOS } from "../../../platform/device/platformKind";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import { UserModel } from "../../../session/UserModel";
import type { RoomWhiteboard } from "../../../whiteboard/session/RoomWhiteboard";
import type { LivingModeBase } from "../modes/LivingModeBase";
import { LivingModeMixin } from "../modes/LivingModeMixin";
import { LivingModePresentation } from "../modes/LivingModePresentation";
import { LivingModeShareScreen } from "../modes/LivingModeShareScreen";
import { LivingModeWhiteBoard } from "../modes/LivingModeWhiteBoard";
import type { CommonDataModel } from "../state/CommonDataModel";

const { MFShareScreen, MFWhiteboard } = MemberStatusFlag;
const tag = "TShare";

interface OwnShare {
  readonly kind: MemberStatusFlag.MFShareScreen | MemberStatusFlag.MFWhiteboard;
  /** For the media room, which gets the screen as a stream of its own. */
  readonly ticket?: Promise<string | undefined>;
}

interface Room {
  readonly dataModel: CommonDataModel;
  readonly whiteboard: Pick<RoomWhiteboard, "session" | "create" | "join" | "end">;
  switchMode(mode: LivingModeBase): void;
}

/**
 * Chooses the room's mode by its state: the members, another member's share, or the user's own. So pushes, a late join
 * and a reconnect only have to change the state.
 */
export class RoomSharing {
  /**
   * What the user shares from this page, from his tap on. Replaced, never changed, so a caller can see that his share
   * has ended.
   */
  own: OwnShare | undefined;
  /** The user has stopped his whiteboard. If the service still has it, his stop was lost. */
  private hasStoppedBoard = false;

  constructor(private readonly room: Room) {
    makeAutoObservable(this, {}, { name: "RoomSharing", deep: false });
  }

  /** Returns a function that stops it. */
  followState(): () => void {
    const { share, self } = this.room.dataModel;
    const stops = [
      reaction(
        () => ({ sharer: share.shareUid, kind: share.kind }),
        () => this.show(),
        { equals: compareStructural, fireImmediately: true },
      ),
      reaction(
        () => this.own !== undefined && !self.hasAuthority(this.own.kind),
        (hasLostRight) => {
          if (!hasLostRight) return;
          this.stop();
          KVToast.show(getLocale("Share_no_permission"));
        },
      ),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  /**
   * Lets the user choose a screen, which browsers only allow right after a tap. Returns whether he has chosen and may
   * still share. The others notice nothing yet.
   */
  async chooseScreen(): Promise<boolean> {
    const own: OwnShare = { kind: MFShareScreen };
    this.setOwn(own);
    // On an iPhone, the system's own button has already asked.
    const code = isIOS() ? 0 : await AndroidScreenRecord.chooseScreen();
    if (this.own !== own) return false;
    if (code !== 0) this.setOwn(undefined);
    if (code === cannotCapture) KVToast.show(getLocale("Share_fail"));
    return code === 0;
  }

  /** Announces the user's share to the meeting. Returns the service's answer; if it refuses, the share is ended. */
  async begin(kind: OwnShare["kind"]): ReturnType<typeof RoomRequestModel.updateMeetingShareStatus> {
    const { dataModel } = this.room;
    // Requested together with the announcement, so that the screen is sent as soon as the service allows it.
    const ticket = kind === MFShareScreen && UserModel.userModelStore.opt.catch(() => undefined);
    const own: OwnShare = { kind, ...(ticket && { ticket }) };
    this.setOwn(own);
    const answer = await RoomRequestModel.updateMeetingShareStatus({
      meetingId: dataModel.meetingId,
      isStart: true,
      shareType: kind,
    });
    // The share has ended meanwhile, and the service already knows.
    if (this.own !== own) return answer;
    if (answer?.rescode === 0) dataModel.updateShareStatus(kind, dataModel.self.userId, true);
    else this.stop();
    return answer;
  }

  /**
   * The only way to end the user's share. It does not wait for an answer: the connection may be lost, or the tab
   * hidden.
   */
  stop(): void {
    const { meetingId, self, share } = this.room.dataModel;
    const shareType = this.own?.kind ?? (share.isSelfSharing ? share.shareStatus : undefined);
    if (shareType === undefined) return;
    this.endOwn();
    this.room.dataModel.updateShareStatus(0, self.userId, false);
    this.hasStoppedBoard = shareType === MFWhiteboard;
    void RoomRequestModel.updateMeetingShareStatus({ meetingId, isStart: false, shareType }).then(
      action((answer) => {
        if (answer?.rescode === 0) this.hasStoppedBoard = false;
      }),
    );
  }

  /** Ends the user's screen share, if he has one. */
  stopScreen(): void {
    if (this.own?.kind === MFShareScreen) this.stop();
  }

  /** Called when the user leaves the meeting. His whiteboard goes on for the others. */
  leave(): void {
    this.stopScreen();
    this.setOwn(undefined);
  }

  /** Capturing the screen has started or ended. The user can also end it in the browser's own bar. */
  onRecordScreen(success: boolean): void {
    if (!success) this.stopScreen();
  }

  private show(): void {
    const { share, video } = this.room.dataModel;
    const { shareUid, kind, isSelfSharing } = share;
    const { own } = this;
    KVLogger.logInfo(`share status : ${kind}, shareUid: ${shareUid}`, tag);
    if (kind === MFWhiteboard && this.room.whiteboard.session) {
      // Its owner has left or come back, and the board has another owner now. It stays as it is.
      if (isSelfSharing) KVToast.show(getLocale("Wb_passed_on"), { duration: 4, gravity: 2 });
      this.setOwn(isSelfSharing ? { kind } : undefined);
      return;
    }
    if (isSelfSharing && own && own.kind === kind) {
      if (kind === MFWhiteboard) unawaited(this.createBoard(own), tag);
      else this.room.switchMode(new LivingModeShareScreen(this.room.dataModel, own.ticket, () => this.stop()));
      return;
    }
    // The share is left over from an earlier page, or its stop was lost. After a reload, a whiteboard goes on.
    if (isSelfSharing && (kind !== MFWhiteboard || this.hasStoppedBoard)) {
      this.stop();
      return;
    }
    this.endOwn();
    if (kind === undefined) {
      video.setFullScreenId(undefined);
      this.room.switchMode(new LivingModeMixin());
    } else if (kind === MFWhiteboard) unawaited(this.joinBoard(shareUid), tag);
    else this.room.switchMode(new LivingModePresentation());
  }

  private async createBoard(own: OwnShare): Promise<void> {
    const isReady = await this.room.whiteboard.create();
    if (this.own !== own) return;
    if (isReady) return this.showBoard();
    this.stop();
    KVToast.show(getLocale("Wb_create_failed"));
  }

  private async joinBoard(sharer: string): Promise<void> {
    const { share } = this.room.dataModel;
    this.hasStoppedBoard = false;
    this.room.switchMode(new LivingModeMixin());
    const isReady = await this.room.whiteboard.join();
    if (!isReady || share.shareUid !== sharer || share.kind !== MFWhiteboard) return;
    this.showBoard();
    // Only now: until then, the room would be covered. If he has lost the right meanwhile, this ends the board.
    if (share.isSelfSharing) this.setOwn({ kind: MFWhiteboard });
  }

  private showBoard(): void {
    this.room.switchMode(new LivingModeWhiteBoard(this.room.dataModel));
  }

  /** Ends the user's share on this page. */
  private endOwn(): void {
    const { own } = this;
    this.setOwn(undefined);
    if (own?.kind === MFShareScreen) stopScreenRecord();
    this.room.whiteboard.end(own?.kind === MFWhiteboard);
  }

  private setOwn(own: OwnShare | undefined): void {
    this.own = own;
  }
}
