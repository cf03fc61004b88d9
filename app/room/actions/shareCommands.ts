import { MemberStatusFlag, Rescode } from "../../../protocol/generated/global_pb";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { isAboveIOS } from "../../core/phone/iOSVersion";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { canCaptureScreen } from "../../platform/device/canCaptureScreen";
import { isIOS } from "../../platform/device/platformKind";
import type { CommonDataModel } from "../core/state/CommonDataModel";
import type { KVAbsActionCmd } from "./KVActionInvoker";
import { tellOutcome } from "./tellOutcome";

const { MFShareScreen, MFWhiteboard } = MemberStatusFlag;
const noPermission = Rescode.Meeting_Authen;

/** Another member started to share just before. The user gets the same message as if he had tapped later. */
const isTooLate = ({ rescode }: { rescode: number }, { share }: CommonDataModel) =>
  rescode === noPermission && share.isSharing;

const tell = (key: TextKey, duration?: number) =>
  KVToast.show(getLocale(key), duration === undefined ? {} : { duration });

/** Shares the user's screen. The browser asks for it during the tap; the meeting is told once a screen is chosen. */
export const onScreenModeTap: KVAbsActionCmd = async (room) => {
  const { sharing, dataModel } = room;
  if (dataModel.share.isSharing) return tell("Not_operation_under_speaker");
  // Ignores a second tap while the browser or the service has not answered yet.
  if (sharing.own || !mayAct({ offline: "Internet_is_not_work" })) return;
  const hasAuth = dataModel.self.hasAuthority(MFShareScreen);
  const refusal = !hasAuth ? "Share_no_permission" : !canShareScreen() ? "Room_no_screen_share" : undefined;
  KVMeetingRoomReport.reportMeetingRoomShareClick({ hasAuth, isShareSuccess: !refusal });
  if (refusal) {
    KVMeetingReport.reportScreenShareClick(2, { code: 1 });
    return tell(refusal);
  }
  KVMeetingReport.reportScreenShareClick(1, { status: 1 });

  if (await sharing.chooseScreen()) {
    const asked = sharing.begin(MFShareScreen).then((answer) => {
      if (answer && isTooLate(answer, dataModel)) answer.description = getLocale("Not_operation_under_speaker");
      return answer;
    });
    await tellOutcome(room, asked);
    const answer = await asked;
    if (answer) KVMetricsReporter.reportShareScreenResult(answer.rescode);
  } else if (dataModel.share.isSharing && !room.exit.isLeavingRoom) tell("Not_operation_under_speaker");
};

/** The stop button of the user's screen share. */
export const stopScreenShare: KVAbsActionCmd = ({ sharing }) => {
  sharing.stop();
  KVMeetingReport.reportScreenShareClick(1, { status: 2 });
};

/** Opens the whiteboard for everybody. */
export const onWhiteBoardModeTap: KVAbsActionCmd = async (room) => {
  const { sharing, dataModel } = room;
  if (dataModel.share.isSharing) return tell("Not_operation_under_speaker");
  if (sharing.own || !mayAct({ offline: "Internet_is_not_work" })) return;
  if (!dataModel.self.hasAuthority(MFWhiteboard)) return tell("Wb_open_no_permission");
  const answer = await sharing.begin(MFWhiteboard);
  if (room.exit.isLeavingRoom || answer?.rescode === 0) return;
  if (!answer) tell("Sign_bad_network");
  else if (isTooLate(answer, dataModel)) tell("Not_operation_under_speaker");
  else if (answer.rescode === noPermission) tell("Wb_open_no_permission", 1);
  else KVToast.show(String(answer.rescode), { duration: 1 });
};

/** The whiteboard's close button. Only its owner can close it. */
export const closeWhiteBoard: KVAbsActionCmd = ({ sharing, dataModel }) => {
  if (dataModel.share.isSelfSharing) sharing.stop();
  else tell("Wb_can_not_close", 1);
};

function canShareScreen(): boolean {
  return canCaptureScreen() && (!isIOS() || isAboveIOS(11));
}
