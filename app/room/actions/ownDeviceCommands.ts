import { KVToast } from "../../core/KVToast";
import { NetUtil } from "../../core/phone/NetUtil";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { switchCamera, switchCameraSide, switchMic } from "../core/ownDevices";
import type { KVAbsActionCmd } from "./KVActionInvoker";
import { showHostMaxAlert } from "./showHostMaxAlert";
import { tellOutcome } from "./tellOutcome";

/** The own microphone and the own camera are handled alike. Here stands in what they differ. */
export const microphone = {
  isAudio: true,
  isOff: "isMicOff",
  permission: "micPermission",
  checkPermission: "checkMicPermission",
  noPermission: "Setting_micro",
  right: "hasAudioAuth",
  request: "isRequestingMic",
  turn: switchMic,
  report: KVMeetingReport.reportMicphoneClick,
} as const;

export const camera = {
  isAudio: false,
  isOff: "isCameraOff",
  permission: "cameraPermission",
  checkPermission: "checkCameraPermission",
  noPermission: "Setting_camera",
  right: "hasVideoAuth",
  request: "isRequestingCamera",
  turn: switchCamera,
  report: KVMeetingReport.reportCameraClick,
} as const;

type OwnDevice = typeof microphone | typeof camera;

const tell = (key: TextKey) => KVToast.show(getLocale(key));

function toggle(device: OwnDevice): KVAbsActionCmd {
  return ({ dataModel }) => {
    const isOff = !dataModel.userHardwareState[device.isOff];
    if (!isOff && !dataModel.self[device.right]) {
      if (device.isAudio) tell("Meeting_closed_mirco");
      return;
    }
    device.turn(dataModel, isOff);
    device.report(1, { status: isOff ? 2 : 1 });
  };
}

/** Asks the host for the device, or takes the request back. The button shows it before the servers have answered. */
function apply(device: OwnDevice): KVAbsActionCmd {
  return async (room) => {
    const { self, requests, meetingId } = room.dataModel;
    const asks = !self[device.request];
    const show = (isAsking: boolean) => requests.setUserApplyStatus(self.userId, !isAsking, device.isAudio ? 0 : 1);
    show(asks);
    const asked = RoomRequestModel.vmtgMtgmgrApplyMemberFAuthority({
      meetingId,
      isApplyAction: asks,
      isApplyAudioType: device.isAudio,
    });
    const isDone = await tellOutcome(room, asked, asks ? "Room_apply_wait" : "Room_apply_cancel");
    if (!isDone) show(!asks);
  };
}

/** What the device's button does. It depends on whether the user may use the device. */
function tap(device: OwnDevice): KVAbsActionCmd {
  let isAsked = false;
  return async (room) => {
    const { self, share, userHardwareState: devices } = room.dataModel;
    if (!device.isAudio && share.isSelfSharing) return tell("Not_operation_under_speaker");
    // Whoever wants to be unheard or unseen is so at once, without permission and without a network.
    if (!devices[device.isOff]) return toggle(device)(room);

    const mightSpeak = device.isAudio && self.hasAudioAuth;
    if (!devices[device.permission]) {
      // Further taps mean the same until the user has answered, and must not undo the first one.
      if (isAsked) return;
      isAsked = true;
      const isAllowed = await devices[device.checkPermission]().finally(() => {
        isAsked = false;
      });
      if (room.exit.isLeavingRoom || !devices[device.isOff]) return;
      if (!isAllowed) return tell(device.noPermission);
    }
    if (!NetUtil.hasNetwork()) return tell("Internet_is_not_work");
    // Who was muted while he was asked for permission is told so, and does not begin to ask the host.
    if (self[device.right] || mightSpeak) return toggle(device)(room);
    if (self.isHost) return showHostMaxAlert(room, device.isAudio);
    return apply(device)(room);
  };
}

export const KVActionCmdTapMicBtn = tap(microphone);
export const KVActionCmdSelfTapCameraBtn = tap(camera);
export const KVActionCmdSwitchOffMic = toggle(microphone);
export const KVActionCmdSwitchOffCamera = toggle(camera);

export const KVActionCmdSwitchCamera: KVAbsActionCmd = ({ dataModel }) => {
  const isFront = !dataModel.userHardwareState.isCameraFront;
  switchCameraSide(dataModel, isFront);
  KVMeetingRoomReport.reportMeetingRoomCameraSwitchClick(isFront ? "1" : "2");
};
