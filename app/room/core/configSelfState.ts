import { when } from "mobx";
import { hasBits } from "../../core/bits";
import { KVToast } from "../../core/KVToast";
import type { RoomFacts } from "../../core/navigation/doors";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { getLocale } from "../../core/texts/KVLocale";
import { devices as phoneDevices } from "../../platform/device/devices";
import type { RoomDialogs } from "./RoomDialogs";
import type { CommonDataModel } from "./state/CommonDataModel";
import { type Device, deviceBits } from "./state/Device";

/** Whether the user refused the camera when he chose not to be asked again. */
export const cameraRefusedKey = "HumanAuthAlertRefused";

interface Entry {
  dataModel: CommonDataModel;
  wishes: Pick<RoomFacts, "closeMic" | "closeCamera">;
  /** The devices that the meeting lets start, in bits of `MemberStatusFlag`. */
  startStatus: number;
  dialogs: Pick<RoomDialogs, "askForCamera">;
  hasLeft: () => boolean;
  isAskedToLeave: () => boolean;
  /** Sends the user's sound and picture as his devices are now set. */
  publish: () => void;
}

/**
 * Decides whether the user's microphone and camera start with the meeting. The media room may be joined before or
 * after. The camera stays off until the user has answered.
 */
export async function configSelfState(entry: Entry): Promise<void> {
  const { dataModel, wishes, dialogs, hasLeft } = entry;
  const devices = dataModel.userHardwareState;
  const micStarts = () => !wishes.closeMic && devices.micPermission && mayStart(entry, "microphone");
  const cameraStarts = () => !wishes.closeCamera && devices.cameraPermission && mayStart(entry, "camera");
  const decide = (wantsCamera: boolean) => {
    dataModel.change({ isCameraAlertShowing: false });
    // The host may have forbidden the camera while the question was open.
    devices.change({ isCameraOff: !(wantsCamera && cameraStarts()) });
    entry.publish();
    // A user who joins muted must not have an open microphone.
    phoneDevices.closeUnused([
      ...(devices.isMicOff ? (["microphone"] as const) : []),
      ...(devices.isCameraOff ? (["camera"] as const) : []),
    ]);
    tellMicrophone(dataModel, hasLeft);
  };

  dataModel.change({ isCameraAlertShowing: true });
  devices.change({ isMicOff: !micStarts() });
  entry.publish();
  // The next question would cover the one whether to leave.
  await when(() => !entry.isAskedToLeave());
  const asks = cameraStarts() && (await LocalStorage.getBool("HumanAuthAlertDialog", true));
  // If the user chose not to be asked again, his last answer counts.
  const wantsCamera = !(await LocalStorage.getBool(cameraRefusedKey, false));
  if (hasLeft()) return;
  if (!asks) return decide(wantsCamera);
  const question = dialogs.askForCamera({ onCancel: () => decide(false), onConfirm: () => decide(true) });
  // Meanwhile the host may take the right away, or have the user switch the camera on.
  when(
    () => !question.isOpen || !dataModel.self.hasVideoAuth || !devices.isCameraOff,
    () => {
      if (!question.isOpen || hasLeft()) return;
      question.remove();
      decide(!devices.isCameraOff);
    },
  );
}

function mayStart({ dataModel: { self }, startStatus }: Entry, device: Device): boolean {
  return hasBits(startStatus, deviceBits[device]) && self.may(device) && !self.isOnlyAudioUser;
}

/** Hides the message when it is outdated or in the way. */
export const withdrawMicrophoneToast = () =>
  KVToast.withdraw(getLocale("Meeting_micro_on"), getLocale("Meeting_micro_off"));

/** Waits a second after joining, so that the user notices the message. */
function tellMicrophone(dataModel: CommonDataModel, hasLeft: () => boolean): void {
  const tell = () => {
    const { self, userHardwareState } = dataModel;
    const isOn = self.hasAudioAuth && !userHardwareState.isMicOff;
    // At the top: an invited guest is typing his name in the middle.
    const look = { duration: 3, gravity: 2 } as const;
    if (!hasLeft()) KVToast.show(getLocale(isOn ? "Meeting_micro_on" : "Meeting_micro_off"), look);
  };
  when(
    () => dataModel.hasJoinedMedia,
    () => setTimeout(tell, 1000),
  );
}
