import type { PictureName } from "../../../components/pictures/pictures";
import { openDoor } from "../../../core/navigation/doors";
import { KVMeetingRoomReport } from "../../../core/reports/KVMeetingRoomReport";
import type { TextKey } from "../../../core/texts/KVLocaleEn";
import { banMediaAthority, KVActionCmdLock } from "../../actions/hostCommands";
import { type KVAbsActionCmd, KVActionInvoker } from "../../actions/KVActionInvoker";
import { onScreenModeTap, onWhiteBoardModeTap } from "../../actions/shareCommands";
import { showInviteMember } from "../../actions/showInviteMember";
import { KVActionCmdJumpIM } from "../../actions/viewCommands";
import type { CommonDataModel } from "../../core/state/CommonDataModel";
import type { Device } from "../../core/state/Device";
import { openCameraSettings } from "./CameraSettings";

export interface MenuItem {
  /** Stays the same while its words change. */
  id: string;
  look: (room: CommonDataModel) => { picture: PictureName; text: TextKey };
  /** Always shown by default. */
  isShown?: (now: { isHost: boolean; isVertical: boolean }) => boolean;
  /** Not available while a member shares. */
  isDimmed?: (room: CommonDataModel) => boolean;
  command: KVAbsActionCmd;
  /** Its number in the analytics. Reported when the command has ended. */
  clickIndex?: number;
}

/** Does not wait for the answer. The host is only told if it fails. */
const ban =
  (device: Device): KVAbsActionCmd =>
  (room) =>
    KVActionInvoker.invokeCmd(banMediaAthority(device, room.dataModel.rights.allows(device)), room);

/** The items of the menu "More", in this order. In landscape some of them are in the bottom bar instead. */
export const menuItems: readonly MenuItem[] = [
  {
    id: "cameras",
    look: ({ rights }) =>
      rights.allowVideo
        ? { picture: "livingRoom/tabbar_item_camera_close", text: "All_camera_off" }
        : { picture: "livingRoom/tabbar_item_camera_open", text: "All_camera_on" },
    isShown: ({ isHost }) => isHost,
    command: ban("camera"),
    clickIndex: 1,
  },
  {
    id: "microphones",
    look: ({ rights }) =>
      rights.allowAudio
        ? { picture: "livingRoom/tabbar_item_microphone_off", text: "All_micro_off" }
        : { picture: "livingRoom/tabbar_item_microphone_on", text: "All_micro_on" },
    isShown: ({ isHost }) => isHost,
    command: ban("microphone"),
    clickIndex: 2,
  },
  {
    id: "lock",
    look: ({ roomIsLock }) =>
      roomIsLock
        ? { picture: "livingRoom/tabbar_item_lock_on", text: "Unlock_meeting" }
        : { picture: "livingRoom/tabbar_item_lock_off", text: "Lock_meeting" },
    isShown: ({ isHost }) => isHost,
    command: KVActionCmdLock,
    clickIndex: 3,
  },
  {
    id: "screen",
    look: () => ({ picture: "livingRoom/actionButtons/bottom_share_icon", text: "Screen_share" }),
    isShown: ({ isVertical }) => isVertical,
    isDimmed: ({ share }) => share.isSharing,
    command: onScreenModeTap,
    clickIndex: 4,
  },
  {
    id: "whiteboard",
    look: () => ({ picture: "livingRoom/ic_whiteboard_mode", text: "Wb_open" }),
    isDimmed: ({ share }) => share.isSharing,
    command: onWhiteBoardModeTap,
    clickIndex: 5,
  },
  {
    id: "invite",
    look: () => ({ picture: "livingRoom/actionButtons/more_invite_icon", text: "Meeting_invite_member" }),
    isShown: ({ isVertical }) => isVertical,
    command: showInviteMember,
  },
  {
    id: "cameraSettings",
    look: () => ({ picture: "livingRoom/actionButtons/action_camera_setting", text: "Meeting_Camera_setting" }),
    command: openCameraSettings,
  },
  {
    id: "ai",
    look: () => ({ picture: "livingRoom/actionButtons/action_ai_icon", text: "AI_Setting" }),
    command: async ({ context }) => {
      await openDoor("aiLab", { inMeeting: true }, context);
      KVMeetingRoomReport.reportMeetingRoomAILabClick();
    },
    clickIndex: 7,
  },
  {
    id: "chat",
    look: () => ({ picture: "livingRoom/actionButtons/more_chat_icon", text: "Meeting_chat" }),
    isShown: ({ isVertical }) => isVertical,
    command: KVActionCmdJumpIM,
  },
];
