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

/** The last answer to the question for the camera, if it is not to be asked again. */
export const cameraRefusedKey = "HumanAuthAlertRefused";

interface Entry {
  dataModel: CommonDataModel;
  wishes: Pick<RoomFacts, "closeMic" | "closeCamera">;
  /** The devices that the meeting lets start, in bits of `MemberStatusFlag`. */
  startStatus: number;
  dialogs: Pick<RoomDialogs, "askForCamera">;
  hasLeft: () => boolean;
  /** Sends the own sound and picture as the devices now say. */
  publish: () => void;
}

/**
 * Decides whether the own microphone and camera start with the meeting. The media may be joined at any time before or
 * after: until the user has said whether he wants to be seen, the camera stays off.
 */
export async function configSelfState(entry: Entry): Promise<void> {
  const { dataModel, wishes, dialogs, hasLeft } = entry;
  const devices = dataModel.userHardwareState;
  const micStarts = () => !wishes.closeMic && devices.micPermission && mayStart(entry, "microphone");
  const cameraStarts = () => !wishes.closeCamera && devices.cameraPermission && mayStart(entry, "camera");
  const decide = (wantsCamera: boolean) => {
    dataModel.change({ isCameraAlertShowing: false });
    // The host may have forbidden it since the question came up.
    devices.change({ isCameraOff: !(wantsCamera && cameraStarts()) });
    entry.publish();
    // Whoever comes in silence has no open microphone.
    phoneDevices.closeUnused([
      ...(devices.isMicOff ? (["microphone"] as const) : []),
      ...(devices.isCameraOff ? (["camera"] as const) : []),
    ]);
    tellMicrophone(dataModel, hasLeft);
  };

  dataModel.change({ isCameraAlertShowing: true });
  devices.change({ isMicOff: !micStarts() });
  entry.publish();
  const asks = cameraStarts() && (await LocalStorage.getBool("HumanAuthAlertDialog", true));
  // Who wants to hear no more of the question has answered it for good.
  const wantsCamera = !(await LocalStorage.getBool(cameraRefusedKey, false));
  if (hasLeft()) return;
  if (!asks) return decide(wantsCamera);
  const question = dialogs.askForCamera({ onCancel: () => decide(false), onConfirm: () => decide(true) });
  // The host may take the right, or have the user switch the camera on.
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

/** The message no longer holds, or is in the way. */
export const withdrawMicrophoneToast = () =>
  KVToast.withdraw(getLocale("Meeting_micro_on"), getLocale("Meeting_micro_off"));

/** A second after he is in, when his eyes have found their way in the room. */
function tellMicrophone(dataModel: CommonDataModel, hasLeft: () => boolean): void {
  const tell = () => {
    const { self, userHardwareState } = dataModel;
    const isOn = self.hasAudioAuth && !userHardwareState.isMicOff;
    if (!hasLeft()) KVToast.show(getLocale(isOn ? "Meeting_micro_on" : "Meeting_micro_off"), { duration: 3 });
  };
  when(
    () => dataModel.hasJoinedMedia,
    () => setTimeout(tell, 1000),
  );
}
