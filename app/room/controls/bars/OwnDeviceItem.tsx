import { observer } from "mobx-react-lite";
import { KVMeetingRoomReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVActionCmdSelfTapCameraBtn, KVActionCmdTapMicBtn } from "../../actions/ownDeviceCommands";
import { useRoomController } from "../../core/RoomProvider";
import type { Device } from "../../core/state/Device";
import { micVolumePicture } from "../../media/KVMicVolumeWidget";
import { ownDeviceStanding } from "../ownDeviceStanding";
import { KVBottomBarItemWidget } from "./KVBottomBarItemWidget";

/** The analytics data for a tap on a device's button. */
interface Click {
  hasRight: boolean;
  isOff: boolean;
  isAsking: boolean;
}

const items = {
  microphone: {
    tap: KVActionCmdTapMicBtn,
    reportClick: ({ hasRight, isOff, isAsking }: Click) =>
      KVMeetingRoomReport.reportMeetingRoomMicClick({ hasAuth: hasRight, isMicOpen: isOff, isApplyMicAuth: isAsking }),
    looks: {
      on: { icon: "livingRoom/tabbar_item_microphone_on", text: "Meeting_mute", state: "Control_heard" },
      off: { icon: "livingRoom/tabbar_item_microphone_off", text: "Meeting_cancel_mute", state: "Control_unheard" },
      barred: { icon: "livingRoom/tabbar_item_microphone_off", text: "Room_Mic_apply", state: "Control_unheard" },
      asking: { icon: "livingRoom/tabbar_microphone_apply", text: "Room_Cancel_Mic_apply", state: "Control_unheard" },
    },
  },
  camera: {
    tap: KVActionCmdSelfTapCameraBtn,
    reportClick: ({ hasRight, isOff, isAsking }: Click) =>
      KVMeetingRoomReport.reportMeetingRoomCameraClick({
        hasAuth: hasRight,
        isCameraOpen: isOff,
        isApplyCameraAuth: isAsking,
      }),
    looks: {
      on: { icon: "livingRoom/tabbar_item_camera_open", text: "Camera_off", state: "Control_seen" },
      off: { icon: "livingRoom/tabbar_item_camera_close", text: "Room_open_camera", state: "Control_unseen" },
      barred: { icon: "livingRoom/tabbar_item_camera_close", text: "Room_open_camera", state: "Control_unseen" },
      asking: { icon: "livingRoom/tabbar_camera_apply", text: "Room_cancel_camera", state: "Control_unseen" },
    },
  },
} as const;

/** The button for the user's microphone or camera. If he may not use the device, it asks the host for it. */
export const OwnDeviceItem = observer(function OwnDeviceItem({ device }: { device: Device }) {
  const item = items[device];
  const room = useRoomController();
  const { hasJoinedMedia, isCameraSeen, self, userHardwareState } = room.dataModel;
  const isSent = hasJoinedMedia && (device === "microphone" || isCameraSeen);
  const { icon, text, state } = item.looks[ownDeviceStanding(room.dataModel, device)];
  return (
    <KVBottomBarItemWidget
      // The picture follows the user's volume, so he can see that his microphone works.
      icon={state === "Control_heard" && self.volume > 0 ? micVolumePicture(self.volume) : icon}
      text={getLocale(text)}
      state={getLocale(isSent ? state : item.looks.off.state)}
      // Until the media room is joined, a device can only be switched off.
      disabled={!hasJoinedMedia && userHardwareState.isOff(device)}
      onSelect={() => {
        item.reportClick({
          hasRight: self.may(device),
          isOff: userHardwareState.isOff(device),
          isAsking: self.asksFor(device),
        });
        KVActionInvoker.invokeCmd(item.tap, room);
      }}
    />
  );
});
