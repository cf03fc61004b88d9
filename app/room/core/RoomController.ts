import { action, makeObservable, observableRef } from "mobx";
import type { VmtgMtgmgrUpdateRoletype } from "../../../protocol/generated/broadcast_pb";
import { MemberStatusFlag } from "../../../protocol/generated/global_pb";
import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { DeepLinkBloc } from "../../bridges/DeepLinkBloc";
import { KVLogger, printCostTime, unawaited } from "../../core/KVLogger";
import { KVToast } from "../../core/KVToast";
import { openDoor, type RoomFacts } from "../../core/navigation/doors";
import type { PageStack } from "../../core/navigation/PageStack";
import { LocalDataManager } from "../../core/preferences/LocalDataManager";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { UserModel } from "../../session/UserModel";
import { configSelfState } from "./EntryDevices";
import type { LivingModeBase } from "./modes/LivingModeBase";
import { LivingModeMixin } from "./modes/LivingModeMixin";
import type { RoomDialogs } from "./RoomDialogs";
import { RoomExit } from "./RoomExit";
import { StayReport } from "./StayReport";
import { hasBits } from "./state/bits";
import { CommonDataModel } from "./state/CommonDataModel";
import type { OnlineUser } from "./state/OnlineUser";

const tag = "kRoomControllerTag";

/**
 * Runs one open room, from the way in to the way out. The router makes it with the room's page and disposes of it with
 * that page.
 */
export class RoomController {
  readonly dataModel: CommonDataModel;
  readonly exit: RoomExit;
  livingMode: LivingModeBase;
  private readonly stay: StayReport;
  private readonly stopHearingCalls: () => void;

  constructor(
    readonly facts: RoomFacts,
    /** The room's own stack, where its dialogs and sheets open. */
    readonly context: PageStack,
    private readonly dialogs: RoomDialogs,
  ) {
    this.dataModel = new CommonDataModel(facts);
    this.stay = new StayReport(facts, this.dataModel);
    this.exit = new RoomExit(this.dataModel, context, this.stay, () => this.endOwnShare());
    this.livingMode = new LivingModeMixin(this.dataModel);
    this.livingMode.register();
    this.dataModel.change({ isHoverShowing: this.livingMode.needHover });
    makeObservable(this, { livingMode: observableRef, switchMode: action }, { name: "RoomController" });

    UserModel.userModelStore.currentRoomController = this.exit;
    this.stopHearingCalls = DeepLinkBloc.addListener({ onPhoneCall: () => this.onCallInComing() });
    unawaited(this.joinMeeting(), tag);
  }

  switchMode(mode: LivingModeBase): void {
    const old = this.livingMode;
    if (mode.kind === old.kind) return;
    KVLogger.logInfo(`switchMode newMode = ${mode.kind}`, tag);
    // For a moment both hear the engine, so that no event is lost.
    mode.register();
    old.unregister();
    old.modeDidFinished();
    this.livingMode = mode;
    mode.modeDidSet();
  }

  switchToNormalMode(): void {
    this.switchMode(new LivingModeMixin(this.dataModel));
  }

  /** Shows the bars if they are hidden, and hides them if they are shown. */
  toggleHover(): void {
    this.dataModel.change({ isHoverShowing: !this.dataModel.isHoverShowing });
  }

  /** Opens what the user may do with a member, or with himself. */
  onMoreActionTap({ userId }: OnlineUser): void {
    unawaited(openDoor("memberSheet", { uid: userId }, this.context), tag);
  }

  /** The host has agreed to what a member asked for: 0 the microphone, 1 the camera. */
  onRequestAgreed({ userId }: OnlineUser, type: 0 | 1): void {
    const { members, requests, video } = this.dataModel;
    requests.setUserApplyStatus(userId, true, type);
    members.getUser(userId)?.giveAuthority(type === 0 ? MemberStatusFlag.MFAudio : MemberStatusFlag.MFVideo);
    if (type === 1) video.videoLayoutAddUser(userId);
  }

  /** The host has moved a member to the seats with video, or to those without. */
  onRoleChanged({ member, Roletype }: VmtgMtgmgrUpdateRoletype): void {
    const { video, self, share } = this.dataModel;
    if (video.fullScreenId === member) video.setFullScreenId(undefined);
    if (member !== self.userId) return;
    this.dialogs.tellRoleChange(getLocale(hasBits(Roletype, 4) ? "Meeting_move_audio" : "Meeting_move_video"));
    if (share.isSelfSharing) this.stopOwnShare();
  }

  /** The page has left its stack. Comes in any state, also in the middle of joining. */
  dispose(): void {
    this.exit.isLeavingRoom = true;
    const session = UserModel.userModelStore;
    this.endOwnShare();
    this.livingMode.leaveRoom();
    this.livingMode.unregister();
    this.stopHearingCalls();
    unawaited(this.leaveChatto(), tag);
    if (session.currentRoomController === this.exit) session.currentRoomController = undefined;
    // Calls keep their order: the service hears of the leave first.
    session.anonymousLogout();
  }

  private async joinMeeting(): Promise<void> {
    const { dataModel, facts } = this;
    const devices = dataModel.userHardwareState;
    KVLogger.logInfo("start join room", "TRoom");
    const settings = LocalDataManager.localDataManager;
    const [isBeautyOff, isMirrorOff] = await Promise.all([settings.getBeautyOff(), settings.getMirrorOff()]);
    devices.change({ isBeautyOff, isMirrorOff });
    await devices.checkCameraPermission();
    await devices.checkMicPermission();
    if (this.exit.isLeavingRoom) return;

    const start = performance.now();
    const answer = await RoomRequestModel.reqMeetingMemberInfo(facts);
    if (this.exit.isLeavingRoom || answer?.rescode !== 0) return;
    printCostTime(start, "QueryMeetingTime");
    const { roleType = 0, MemberFStatus = 0, MemberFAuthority = 0, sysNoteFlag = 0 } = answer.memberStatus ?? {};
    dataModel.self.change({ roleType, memberFStatus: MemberFStatus, authority: MemberFAuthority, sysNoteFlag });
    const ownState = configSelfState({
      dataModel,
      wishes: facts,
      startStatus: MemberFStatus,
      dialogs: this.dialogs,
      hasLeft: () => this.exit.isLeavingRoom,
      publish: () => this.livingMode.pushLocalStream(),
    });
    unawaited(ownState, tag);
    unawaited(this.checkMeetingIsValid(), tag);
    unawaited(this.sonariJoinRoom(), tag);
    if (signedIn.isAnonymous && facts.source === "fromLink") this.askForName();
    this.stay.joined();
  }

  private async checkMeetingIsValid(): Promise<void> {
    const start = performance.now();
    const info = await RoomRequestModel.queryMeetingInfo(this.facts);
    printCostTime(start, "_checkMeetingInfo");
    if (info) this.dataModel.setMeetingInfo(info);
  }

  private async sonariJoinRoom(): Promise<void> {
    const start = performance.now();
    const code = await this.joinMedia().catch((error) => {
      KVLogger.logError(String(error), tag);
      return -1;
    });
    if (this.exit.isLeavingRoom) {
      // Too late: nobody is here any more who would leave.
      if (code === 0) this.livingMode.leaveRoom();
      return;
    }
    printCostTime(start, "sonariJoinRoom");
    KVMetricsReporter.reportSonariJoinRoom(code === 0);
    if (code === 0) return;
    KVLogger.logInfo("join Sonari failed", tag);
    this.exit.leaveAndTell("join sonari failed");
  }

  private async joinMedia(): Promise<number> {
    const token = (await UserModel.userModelStore.opt) ?? "";
    if (this.exit.isLeavingRoom) return -1;
    this.livingMode.setConfig();
    return this.livingMode.joinRoom({ token, roomName: this.facts.channelId, uid: signedIn.uid });
  }

  private askForName(): void {
    this.dialogs.askForName({
      defaultName: UserModel.userModelStore.userInfo.nick,
      onCheckNameIsValid: (isValid, _name, dialog) => {
        if (!isValid) return KVToast.show(getLocale("Meeting_nickname_not_right"));
        dialog.remove();
      },
    });
  }

  private onCallInComing(): void {
    if (this.dataModel.share.isSelfSharing) this.stopOwnShare();
  }

  private stopOwnShare(): void {
    this.endOwnShare();
    this.switchToNormalMode();
  }

  /** Tells the others that the own share is over. */
  private endOwnShare(): void {
    const { share, meetingId } = this.dataModel;
    if (!share.isSelfSharing) return;
    void RoomRequestModel.updateMeetingShareStatus({ meetingId, isStart: false, shareType: share.shareStatus });
  }

  private async leaveChatto(): Promise<void> {
    const { code } = await PortixChatto.leaveChatRoom({ chatRoomId: this.facts.roomId });
    KVLogger.logInfo(`leaveChatRoom rsp--> ${code} `, tag);
  }
}
