import { KVToast } from "../../core/KVToast";
import { OneAtATime } from "../../core/OneAtATime";
import { NetUtil } from "../../core/phone/NetUtil";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { switchCamera, switchCameraSide, switchMic, tellWhyNot } from "../core/ownDevices";
import type { Device } from "../core/state/Device";
import type { UserHardwareState } from "../core/state/UserHardwareState";
import type { KVAbsActionCmd } from "./KVActionInvoker";
import { showHostMaxAlert } from "./showHostMaxAlert";
import { tellOutcome } from "./tellOutcome";

/** The differences between microphone and camera. All else is handled the same way. */
const ownDevices = {
  microphone: {
    hasPermission: ({ micPermission }: UserHardwareState) => micPermission,
    checkPermission: (devices: UserHardwareState) => devices.checkMicPermission(),
    turn: switchMic,
    report: KVMeetingReport.reportMicphoneClick,
  },
  camera: {
    hasPermission: ({ cameraPermission }: UserHardwareState) => cameraPermission,
    checkPermission: (devices: UserHardwareState) => devices.checkCameraPermission(),
    turn: switchCamera,
    report: KVMeetingReport.reportCameraClick,
  },
} as const;

const tell = (key: TextKey) => KVToast.show(getLocale(key));

function toggle(device: Device): KVAbsActionCmd {
  const { turn, report } = ownDevices[device];
  return ({ dataModel }) => {
    const isOff = !dataModel.userHardwareState.isOff(device);
    if (!isOff && !dataModel.self.may(device)) {
      if (device === "microphone") tell("Meeting_closed_mirco");
      return;
    }
    turn(dataModel, isOff);
    report(1, { status: isOff ? 2 : 1 });
  };
}

/** Asks the host for the device, or withdraws the request. The button changes before the servers have answered. */
function apply(device: Device): KVAbsActionCmd {
  return async (room) => {
    const { self, requests, members, meetingId } = room.dataModel;
    const asks = !self.asksFor(device);
    const show = (isAsking: boolean) => requests.setUserApplyStatus(self.userId, !isAsking, device);
    show(asks);
    const asked = RoomRequestModel.vmtgMtgmgrApplyMemberFAuthority({
      meetingId,
      isApplyAction: asks,
      isApplyAudioType: device === "microphone",
    });
    // Without a host inside, the service grants the request at once, and the user reads that.
    const waits = members.hostUser ? "Room_apply_wait" : undefined;
    const isDone = await tellOutcome(room, asked, asks ? waits : "Room_apply_cancel");
    if (!isDone) show(!asks);
  };
}

/** The action of the device's button. It depends on whether the user may use the device. */
function tap(device: Device): KVAbsActionCmd {
  const { hasPermission, checkPermission } = ownDevices[device];
  const asking = new OneAtATime();
  return async (room) => {
    const { self, share, userHardwareState: devices } = room.dataModel;
    if (device === "camera" && share.isSelfSharing) return tell("Not_operation_under_speaker");
    // Switching off always works at once, even without permission or network.
    if (!devices.isOff(device)) return toggle(device)(room);

    const mightSpeak = device === "microphone" && self.may(device);
    if (!hasPermission(devices)) {
      // Ignores further taps until the user has answered: they must not undo the first one.
      const isAllowed = await asking.run(() => checkPermission(devices));
      if (isAllowed === undefined || room.exit.isLeavingRoom || !devices.isOff(device)) return;
      if (!isAllowed) return tellWhyNot(device);
    }
    if (!NetUtil.hasNetwork()) return tell("Internet_is_not_work");
    // If the host muted the user during the permission question, he is told so. No request is sent to the host.
    if (self.may(device) || mightSpeak) return toggle(device)(room);
    if (self.isHost) return showHostMaxAlert(room, device);
    return apply(device)(room);
  };
}

export const KVActionCmdTapMicBtn = tap("microphone");
export const KVActionCmdSelfTapCameraBtn = tap("camera");
export const KVActionCmdSwitchOffMic = toggle("microphone");
export const KVActionCmdSwitchOffCamera = toggle("camera");

export const KVActionCmdSwitchCamera: KVAbsActionCmd = ({ dataModel }) => {
  const isFront = !dataModel.userHardwareState.isCameraFront;
  switchCameraSide(dataModel, isFront);
  KVMeetingRoomReport.reportMeetingRoomCameraSwitchClick(isFront ? "1" : "2");
};
