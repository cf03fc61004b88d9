import { observer } from "mobx-react-lite";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../core/texts/KVLocale";
import { KVActionInvoker } from "../actions/KVActionInvoker";
import { KVActionCmdSelfTapCameraBtn, KVActionCmdTapMicBtn } from "../actions/ownDeviceCommands";
import { useRoomController } from "../core/RoomProvider";
import type { CommonDataModel } from "../core/state/CommonDataModel";
import { micVolumePicture } from "../media/KVMicVolumeWidget";
import { KVBottomBarItemWidget } from "./KVBottomBarItemWidget";

const looks = {
  microphone: {
    on: { icon: "livingRoom/tabbar_item_microphone_on", text: "Control_mute", state: "Control_heard" },
    off: { icon: "livingRoom/tabbar_item_microphone_off", text: "Control_unmute", state: "Control_unheard" },
    barred: { icon: "livingRoom/tabbar_item_microphone_off", text: "Room_Mic_apply", state: "Control_unheard" },
    asking: { icon: "livingRoom/tabbar_microphone_apply", text: "Room_Cancel_Mic_apply", state: "Control_unheard" },
  },
  camera: {
    on: { icon: "livingRoom/tabbar_item_camera_open", text: "Control_camera_stop", state: "Control_seen" },
    off: { icon: "livingRoom/tabbar_item_camera_close", text: "Control_camera_start", state: "Control_unseen" },
    barred: { icon: "livingRoom/tabbar_item_camera_close", text: "Control_camera_start", state: "Control_unseen" },
    asking: { icon: "livingRoom/tabbar_camera_apply", text: "Room_cancel_camera", state: "Control_unseen" },
  },
} as const;

/** The button for the own microphone or camera. Who may not use the device asks the host for it here. */
export const OwnDeviceItem = observer(function OwnDeviceItem({ device }: { device: keyof typeof looks }) {
  const room = useRoomController();
  const { hasJoinedMedia, self } = room.dataModel;
  const { isOff, hasRight, isAsking } = factsOf(room.dataModel, device);
  // Until the media room is joined nothing is sent, whatever the devices are set to.
  const onOrOff = isOff || !hasJoinedMedia ? "off" : "on";
  const notYet = isAsking ? "asking" : "barred";
  const { icon, text, state } = looks[device][hasRight || self.isHost ? onOrOff : notYet];
  // A microphone that moves with the voice leaves no doubt.
  const isHeard = icon === looks.microphone.on.icon;

  const onSelect = () => {
    if (device === "microphone") {
      KVMeetingRoomReport.reportMeetingRoomMicClick({ hasAuth: hasRight, isMicOpen: isOff, isApplyMicAuth: isAsking });
      KVActionInvoker.invokeCmd(KVActionCmdTapMicBtn, room);
    } else {
      const click = { hasAuth: hasRight, isCameraOpen: isOff, isApplyCameraAuth: isAsking };
      KVMeetingRoomReport.reportMeetingRoomCameraClick(click);
      KVActionInvoker.invokeCmd(KVActionCmdSelfTapCameraBtn, room);
    }
  };
  return (
    <KVBottomBarItemWidget
      icon={isHeard ? micVolumePicture(self.volume) : icon}
      text={getLocale(text)}
      state={getLocale(state)}
      disabled={!hasJoinedMedia}
      onSelect={onSelect}
    />
  );
});

function factsOf({ self, userHardwareState: { isMicOff, isCameraOff } }: CommonDataModel, device: keyof typeof looks) {
  return device === "microphone"
    ? { isOff: isMicOff, hasRight: self.hasAudioAuth, isAsking: self.isRequestingMic }
    : { isOff: isCameraOff, hasRight: self.hasVideoAuth, isAsking: self.isRequestingCamera };
}
