import { makeAutoObservable } from "mobx";
import type { VmtgMtgmgrUpdateRoletype } from "../../../protocol/generated/broadcast_pb";
import { MemberStatusFlag } from "../../../protocol/generated/global_pb";
import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { DeepLinkBloc } from "../../bridges/DeepLinkBloc";
import { hasBits } from "../../core/bits";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { openDoor, type RoomFacts } from "../../core/navigation/doors";
import type { PageStack } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { UserModel } from "../../session/UserModel";
import { RoomWhiteboard } from "../../whiteboard/session/RoomWhiteboard";
import { IMMessageBaseModel } from "./chat/IMMessageBaseModel";
import { RoomLoader } from "./exchange/RoomLoader";
import { startExchange } from "./exchange/startExchange";
import type { LivingModeBase } from "./modes/LivingModeBase";
import { LivingModeMixin } from "./modes/LivingModeMixin";
import type { RoomDialogs } from "./RoomDialogs";
import { RoomExit } from "./RoomExit";
import { RoomMedia } from "./RoomMedia";
import { StayReport } from "./StayReport";
import { RoomSharing } from "./sharing/RoomSharing";
import { CommonDataModel } from "./state/CommonDataModel";
import { type Device, deviceBits } from "./state/Device";
import type { OnlineUser } from "./state/OnlineUser";
import { takePart } from "./takePart";

const tag = "kRoomControllerTag";

/** Runs one open room, from joining to leaving. It is created and disposed of together with the room's page. */
export class RoomController {
  readonly dataModel: CommonDataModel;
  readonly loader: RoomLoader;
  readonly stay: StayReport;
  readonly exit: RoomExit;
  readonly whiteboard: RoomWhiteboard;
  readonly sharing: RoomSharing;
  readonly media: RoomMedia;
  readonly imMessageBaseModel = new IMMessageBaseModel(this);
  livingMode: LivingModeBase;
  private readonly stopFollowing: () => void;
  private readonly stopExchange: () => void;
  private readonly stopHearingCalls: () => void;
  private readonly stopChat: () => void;

  constructor(
    readonly facts: RoomFacts,
    /** The room's own stack, where its dialogs and sheets open. */
    readonly context: PageStack,
    readonly dialogs: RoomDialogs,
  ) {
    this.dataModel = new CommonDataModel(facts);
    this.loader = new RoomLoader(this.dataModel);
    this.stay = new StayReport(facts, this.dataModel);
    this.whiteboard = new RoomWhiteboard(whiteboardRoom(this.dataModel));
    this.sharing = new RoomSharing(this);
    this.exit = new RoomExit(this.dataModel, context, this.stay);
    this.media = new RoomMedia(this.dataModel, this.sharing);
    this.media.register();
    this.livingMode = new LivingModeMixin();
    this.dataModel.change({ isHoverShowing: true });
    makeAutoObservable(this, {}, { name: "RoomController", deep: false });

    UserModel.userModelStore.currentRoomController = this.exit;
    // A phone call ends the user's screen share: the others must not see who is calling.
    this.stopHearingCalls = DeepLinkBloc.addListener({ onPhoneCall: () => this.sharing.stopScreen() });
    const news = {
      onMeetingEnd: (wasOffline?: boolean) => this.exit.onMeetingEnd(wasOffline),
      onKickOff: (reason: string, wasOffline?: boolean) => this.exit.onKickOff(reason, wasOffline),
      leaveAndTell: (reason: string) => this.exit.leaveAndTell(reason),
      onRoleChanged: (notify: VmtgMtgmgrUpdateRoletype) => this.onRoleChanged(notify),
    };
    this.stopExchange = startExchange(this.dataModel, this.loader, news, this.whiteboard.pushes);
    this.stopFollowing = this.sharing.followState();
    this.stopChat = this.imMessageBaseModel.listen();
    unawaited(takePart(this), tag);
  }

  switchMode(mode: LivingModeBase): void {
    const old = this.livingMode;
    if (mode.kind === old.kind) return;
    KVLogger.logInfo(`switchMode newMode = ${mode.kind}`, tag);
    old.modeDidFinished();
    this.livingMode = mode;
    mode.modeDidSet();
  }

  /** Shows the bars if they are hidden, and hides them if they are shown. */
  toggleHover(): void {
    this.dataModel.change({ isHoverShowing: !this.dataModel.isHoverShowing });
  }

  /** Opens the actions for a member, or for the user himself. */
  onMoreActionTap({ userId }: OnlineUser): void {
    unawaited(openDoor("memberSheet", { uid: userId }, this.context), tag);
  }

  /** The host has granted a member's request. */
  onRequestAgreed(member: OnlineUser, device: Device): void {
    this.dataModel.requests.setUserApplyStatus(member.userId, true, device);
    member.giveAuthority(deviceBits[device]);
  }

  /** Called when the page is removed. That can happen at any time, even while joining. */
  dispose(): void {
    this.exit.isLeavingRoom = true;
    this.stopExchange();
    this.stopHearingCalls();
    this.stopChat();
    this.stopFollowing();
    this.sharing.leave();
    this.whiteboard.leave();
    this.media.leaveRoom();
    this.media.unregister();
    this.livingMode.modeDidFinished();
    unawaited(this.leaveChatto(), tag);

    const session = UserModel.userModelStore;
    if (session.currentRoomController === this.exit) session.currentRoomController = undefined;
    // Calls are sent in order, so the service gets the leave first.
    session.anonymousLogout();
  }

  /** The host has moved a member to the seats with video, or to those without. */
  private onRoleChanged({ member, Roletype }: VmtgMtgmgrUpdateRoletype): void {
    const { video, self } = this.dataModel;
    if (video.fullScreenId === member) video.setFullScreenId(undefined);
    if (member !== self.userId) return;
    this.dialogs.tellRoleChange(getLocale(hasBits(Roletype, 4) ? "Meeting_move_audio" : "Meeting_move_video"));
    this.sharing.stop();
  }

  private async leaveChatto(): Promise<void> {
    const { code } = await PortixChatto.leaveChatRoom({ chatRoomId: this.facts.roomId });
    KVLogger.logInfo(`leaveChatRoom rsp--> ${code} `, tag);
  }
}

/** What the whiteboard needs to know about its room. */
function whiteboardRoom({ roomId, self }: CommonDataModel) {
  return {
    roomId,
    get mayDraw() {
      return self.hasAuthority(MemberStatusFlag.MFWhiteboard) && !self.isOnlyAudioUser;
    },
  };
}
