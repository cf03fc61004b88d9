import { CommonAlert } from "../../core/CommonAlert";
import { getLocale } from "../../core/texts/KVLocale";
import type { RoomController } from "../core/RoomController";
import type { Device } from "../core/state/Device";
import { KVActionInvoker } from "./KVActionInvoker";
import { showOnlineList } from "./viewCommands";

/**
 * Tells the host that no more microphones or cameras can be on, and offers the member list, where he can switch one
 * off.
 */
export function showHostMaxAlert(room: RoomController, device: Device): void {
  const isMicrophone = device === "microphone";
  CommonAlert.showAlert(
    {
      title: getLocale(isMicrophone ? "Room_open_mirco" : "Room_open_camera"),
      content: getLocale(isMicrophone ? "Meeting_mic_max" : "Meeting_camera_max"),
      leftButtonTitle: getLocale("Meeting_enable"),
      rightButtonTitle: getLocale("Meeting_disable"),
      confirm: () => KVActionInvoker.invokeCmd(showOnlineList, room),
      dark: true,
    },
    room.context,
  );
}
