import { compareStructural, makeAutoObservable, reaction } from "mobx";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { AndroidScreenRecord } from "../../../bridges/sonari/AndroidScreenRecord";
import { KVToast } from "../../../core/KVToast";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { stopScreenRecord } from "../../../core/phone/stopScreenRecord";
import { getLocale } from "../../../core/texts/KVLocale";
import { isIOS } from "../../../platform/device/platformKind";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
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
}

interface Room {
  readonly dataModel: CommonDataModel;
  readonly whiteboard: Pick<RoomWhiteboard, "create" | "join" | "end">;
  switchMode(mode: LivingModeBase): void;
}

/**
 * Shows what the room's state says: the members, what one of them shares, or that the user shares something himself. So
 * pushes, a late entry and a return only have to change the state.
 */
export class RoomSharing {
  /** What the user shares from this page, from his tap on. Whatever ends it puts nothing or another one in its place. */
  own: OwnShare | undefined;

  constructor(private readonly room: Room) {
    makeAutoObservable(this, {}, { name: "RoomSharing", deep: false });
  }

  /** The answer ends it. */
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
   * Has the user choose what he wants to show, which browsers allow only within his tap. Answers whether he has, and may
   * still show it: until then nobody else notices anything.
   */
  async chooseScreen(): Promise<boolean> {
    const own: OwnShare = { kind: MFShareScreen };
    this.setOwn(own);
    // An iPhone's own button has asked already.
    const isChosen = isIOS() || (await AndroidScreenRecord.chooseScreen()) === 0;
    if (this.own !== own) return false;
    if (!isChosen) this.setOwn(undefined);
    return isChosen;
  }

  /** Tells the meeting of the own share. Answers what the service says to it; if it refuses, nothing is left of the share. */
  async begin(kind: OwnShare["kind"]): ReturnType<typeof RoomRequestModel.updateMeetingShareStatus> {
    const { dataModel } = this.room;
    const own = this.own?.kind === kind ? this.own : { kind };
    this.setOwn(own);
    const answer = await RoomRequestModel.updateMeetingShareStatus({
      meetingId: dataModel.meetingId,
      isStart: true,
      shareType: kind,
    });
    // Whoever ended it meanwhile has told the service.
    if (this.own !== own) return answer;
    if (answer?.rescode === 0) dataModel.updateShareStatus(kind, dataModel.self.userId, true);
    else this.stop();
    return answer;
  }

  /** The one way out of an own share. It waits for nobody, as nobody may be there: the line may be cut, the tab hidden. */
  stop(): void {
    const { meetingId, self, share } = this.room.dataModel;
    const shareType = this.own?.kind ?? (share.isSelfSharing ? share.shareStatus : undefined);
    if (shareType === undefined) return;
    this.endOwn();
    this.room.dataModel.updateShareStatus(0, self.userId, false);
    void RoomRequestModel.updateMeetingShareStatus({ meetingId, isStart: false, shareType });
  }

  /** The own screen is being captured, or no longer: the user may have ended that in the browser's own bar. */
  onRecordScreen(success: boolean): void {
    if (!success && this.own?.kind === MFShareScreen) this.stop();
  }

  private show(): void {
    const { share, video } = this.room.dataModel;
    const { shareUid, kind } = share;
    KVLogger.logInfo(`share status : ${kind}, shareUid: ${shareUid}`, tag);
    if (share.isSelfSharing) {
      // What an earlier page has left behind, or a stop that got lost.
      if (!this.own || this.own.kind !== kind) this.stop();
      else if (kind === MFWhiteboard) unawaited(this.createBoard(this.own), tag);
      else this.room.switchMode(new LivingModeShareScreen(this.room.dataModel, () => this.stop()));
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
    const stands = await this.room.whiteboard.create();
    if (this.own !== own) return;
    if (stands) return this.showBoard();
    this.stop();
    KVToast.show(getLocale("Wb_create_failed"));
  }

  private async joinBoard(sharer: string): Promise<void> {
    const { share } = this.room.dataModel;
    this.room.switchMode(new LivingModeMixin());
    const stands = await this.room.whiteboard.join();
    if (stands && share.shareUid === sharer && share.kind === MFWhiteboard) this.showBoard();
  }

  private showBoard(): void {
    this.room.switchMode(new LivingModeWhiteBoard(this.room.dataModel));
  }

  /** Ends what this page does for a share, without a word to anybody. */
  private endOwn(): void {
    const { own } = this;
    this.setOwn(undefined);
    if (own?.kind === MFShareScreen) stopScreenRecord();
    this.room.whiteboard.end();
  }

  private setOwn(own: OwnShare | undefined): void {
    this.own = own;
  }
}
