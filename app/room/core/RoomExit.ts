import { CommonAlert } from "../../core/CommonAlert";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { openDoor } from "../../core/navigation/doors";
import { KVRouter } from "../../core/navigation/KVRouter";
import type { PageStack, PushedPage } from "../../core/navigation/PageStack";
import { NetUtil } from "../../core/phone/NetUtil";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import type { KickOff } from "../../session/KickOffListener";
import { KVConfaConfigModel } from "../../session/remoteConfig/KVConfaConfigModel";
import { UserModel } from "../../session/UserModel";
import { withdrawMicrophoneToast } from "./configSelfState";
import { kickOffText } from "./kickOffText";
import type { StayReport } from "./StayReport";
import type { CommonDataModel } from "./state/CommonDataModel";

const tag = "kRoomControllerTag";

/** Every way to leave a room: by the user, or because others end his stay. */
export class RoomExit {
  /** Code that waits for something must check this before it goes on with the room. */
  isLeavingRoom = false;
  private alert: PushedPage | undefined;

  constructor(
    private readonly dataModel: CommonDataModel,
    private readonly context: PageStack,
    private readonly stay: StayReport,
  ) {}

  /** Whether the user is being asked if he wants to leave. */
  get isAsking(): boolean {
    return this.alert?.isOpen ?? false;
  }

  /** Asks whether to leave. A host may also end the meeting for all. */
  onCloseAlertShow(): void {
    const { isHost } = this.dataModel.self;
    withdrawMicrophoneToast();
    KVMeetingReport.reportExitClick();
    const question = isHost
      ? {
          content: getLocale("Meeting_all_will_leave"),
          leftButtonTitle: getLocale("End_meeting"),
          cancel: () => this.endMeeting(),
          rightButtonTitle: getLocale("Meeting_leave"),
          confirm: () => {
            this.leave();
            KVMeetingReport.reportExitAlertClick(1);
          },
        }
      : {
          content: getLocale("Meeting_close_exit"),
          leftButtonTitle: getLocale("Cancel"),
          rightButtonTitle: getLocale("determine"),
          confirm: () => this.leave(),
        };
    this.alert = CommonAlert.showAlert({ title: getLocale("Meeting_exit"), dark: true, ...question }, this.context);
    KVMeetingRoomReport.reportMeetingRoomCloseClick();
  }

  /** Removes the room's page, which ends the room. Every way to leave calls this; only the first call counts. */
  async leaveRoomUI(): Promise<void> {
    if (this.isLeavingRoom) return;
    this.isLeavingRoom = true;
    withdrawMicrophoneToast();
    const { meetingId } = this.dataModel;
    const mayAskForScore = this.isGotoReportCore();
    KVRouter.popToRoot();
    // Asked only once for each meeting.
    if (!mayAskForScore || (await LocalStorage.getBool(meetingId, false))) return;
    unawaited(LocalStorage.setBool(meetingId, true), tag);
    await openDoor("meetingScore", { meetingId });
  }

  /** The meeting has ended. */
  onMeetingEnd(wasOffline = false): void {
    this.onKickOff(getLocale("Meeting_end"), wasOffline);
    this.stay.left(2);
  }

  /** The user was removed from the meeting. `reason` says why. A host knows it, unless he was offline. */
  onKickOff(reason: string, wasOffline = false): void {
    const { isHost } = this.dataModel.self;
    this.leaveAndTell(kickOffText(reason, isHost && !wasOffline));
  }

  /** Leaves the room and shows the user why. */
  leaveAndTell(reason: string): void {
    unawaited(this.leaveRoomUI(), tag);
    if (reason) KVToast.show(reason);
  }

  /** The account has signed in elsewhere. The room is left first, while the session is still valid. */
  onUserKickOff(why: KickOff): void {
    KVLogger.logInfo("onUserKickOff", tag);
    unawaited(this.leaveRoomUI(), tag);
    setTimeout(() => UserModel.userModelStore.endByKickOff(why), 500);
  }

  private leave(): void {
    unawaited(this.leaveRoomUI(), tag);
    KVMeetingRoomReport.reportMeetingRoomCloseActionClick({ clickType: 1 });
    this.stay.left(1);
  }

  /** A user who is no longer host only leaves. */
  private async endMeeting(): Promise<void> {
    const { meetingId, self } = this.dataModel;
    const ended = self.isHost && NetUtil.hasNetwork() ? RoomRequestModel.endMeeting({ meetingId }) : undefined;
    unawaited(this.leaveRoomUI(), tag);
    KVMeetingReport.reportExitAlertClick(2);
    KVMeetingRoomReport.reportMeetingRoomCloseActionClick({ clickType: 2 });
    if (!self.isHost) return;
    const answer = await ended;
    if (answer?.rescode !== 0) KVToast.show(answer?.description || getLocale("Sign_bad_network"));
  }

  /** Whether to ask the user for a score: only after a long enough stay, and never a guest. */
  private isGotoReportCore(): boolean {
    const { meetingShowTime = 600 } = KVConfaConfigModel.confaConfigModel;
    return !signedIn.isAnonymous && this.stay.hasLasted(meetingShowTime);
  }
}
