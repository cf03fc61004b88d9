import { reaction, when } from "mobx";
import { CommonAlert } from "../../../core/CommonAlert";
import { KVToast } from "../../../core/KVToast";
import { KVMeetingAlertReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVActionCmdOperateRejectAudio, KVActionCmdOperateRejectVideo } from "../../actions/memberCommands";
import { KVActionCmdSwitchOffCamera, KVActionCmdSwitchOffMic } from "../../actions/ownDeviceCommands";
import type { RoomController } from "../../core/RoomController";

const invitations = [
  {
    flag: "isMicInvited",
    content: "Media_Host_Open_Audio",
    accept: "Media_Auth_OpenAudio",
    turnOn: KVActionCmdSwitchOffMic,
    refuse: KVActionCmdOperateRejectAudio,
    reportShow: KVMeetingAlertReport.reportAlertMicShow,
    reportAction: KVMeetingAlertReport.reportAlertMicAction,
  },
  {
    flag: "isCameraInvited",
    content: "Media_Host_Open_Video",
    accept: "Media_Auth_OpenVideo",
    turnOn: KVActionCmdSwitchOffCamera,
    refuse: KVActionCmdOperateRejectVideo,
    reportShow: KVMeetingAlertReport.reportAlertCameraShow,
    reportAction: KVMeetingAlertReport.reportAlertCameraAction,
  },
] as const;

type Invitation = (typeof invitations)[number];

/** Shows the host's invitations to switch on microphone and camera, one at a time. Returns a function that stops it. */
export function followInvitations(room: RoomController): () => void {
  const { userHardwareState: devices } = room.dataModel;
  let stopWaiting: (() => void) | undefined;

  const showNext = () => {
    const next = invitations.find(({ flag }) => devices[flag]);
    if (!next || stopWaiting) return;
    const alert = show(next, room);
    // Closed by an answer, by the back key, when the host withdraws it, or when the device is switched on.
    stopWaiting = when(
      () => !alert.isOpen || !devices[next.flag],
      () => {
        stopWaiting = undefined;
        alert.remove();
        devices.change({ [next.flag]: false });
        showNext();
      },
    );
  };
  const stopHearing = reaction(() => invitations.filter(({ flag }) => devices[flag]).length, showNext);
  return () => {
    stopHearing();
    stopWaiting?.();
  };
}

function show({ content, accept, turnOn, refuse, reportShow, reportAction }: Invitation, room: RoomController) {
  const { share } = room.dataModel;
  reportShow();
  return CommonAlert.showAlert(
    {
      title: getLocale("Media_Auth_Open_Tips"),
      content: getLocale(content),
      leftButtonTitle: getLocale("Media_Auth_Later"),
      cancel() {
        KVActionInvoker.invokeCmd(refuse, room);
        reportAction({ action: 2 });
      },
      rightButtonTitle: getLocale(accept),
      confirm() {
        if (turnOn === KVActionCmdSwitchOffCamera && share.isSelfSharing) {
          KVToast.show(getLocale("Not_operation_under_speaker"));
          return;
        }
        KVActionInvoker.invokeCmd(turnOn, room);
        reportAction({ action: 1 });
      },
      barrierDismissible: false,
      dark: true,
    },
    room.context,
  );
}
