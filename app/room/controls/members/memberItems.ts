import type { PictureName } from "../../../components/pictures/pictures";
import { mayAct } from "../../../core/ClickUtil";
import { unawaited } from "../../../core/log/KVLogger";
import { openDoor } from "../../../core/navigation/doors";
import type { TextKey } from "../../../core/texts/KVLocaleEn";
import { type KVAbsActionCmd, KVActionInvoker } from "../../actions/KVActionInvoker";
import {
  KVActionCmdAllowShare,
  KVActionCmdAssignHost,
  KVActionCmdHostOpenCamera,
  KVActionCmdHostOpenMic,
  KVActionCmdKickOff,
  KVActionCmdTakeDevice,
} from "../../actions/memberCommands";
import { KVActionCmdSelfTapCameraBtn, KVActionCmdTapMicBtn } from "../../actions/ownDeviceCommands";
import { KVActionCmdFullScreen } from "../../actions/viewCommands";
import type { RoomController } from "../../core/RoomController";
import type { Device } from "../../core/state/Device";
import type { OnlineUser } from "../../core/state/OnlineUser";
import { ownDeviceStanding } from "../ownDeviceStanding";
import { reportMemberAction } from "./reportMemberAction";

/** The member that a sheet is for, and where it was opened. */
export interface MemberSheetFacts {
  room: RoomController;
  member: OnlineUser;
  /** Opened from the member list, not from the videos. */
  isInList: boolean;
  close: () => void;
  /** The sheet is waiting for the result of a command. */
  ordered: { current: boolean };
}

export interface MemberItem {
  /** Stays the same while its words change. */
  id: string;
  icon: PictureName;
  text: TextKey;
  /** In pixels, if not the default. */
  iconSize?: number;
  onTap: () => void;
}

/** The actions that are now available for a member, or for the user himself. */
export function memberItems(sheet: MemberSheetFacts): readonly MemberItem[] {
  const { member, room } = sheet;
  if (member.isSelf) return [ownDevice(sheet, "camera"), ownDevice(sheet, "microphone"), ...fullScreen(sheet)];
  if (!room.dataModel.self.isHost) return [...chat(sheet), ...fullScreen(sheet)];
  // Members who joined by phone have no video, chat or share.
  if (member.isPhoneUser) return [remove(sheet), membersDevice(sheet, "microphone")];
  const first = [remove(sheet), setHost(sheet), ...chat(sheet), ...fullScreen(sheet)];
  return [...first, membersDevice(sheet, "camera"), membersDevice(sheet, "microphone"), share(sheet)];
}

const run = ({ room }: MemberSheetFacts, cmd: KVAbsActionCmd) => KVActionInvoker.invokeCmd(cmd, room);

const online = (onTap: () => void) => () => {
  if (mayAct({ offline: "Internet_is_not_work" })) onTap();
};

/** For commands that the sheet waits for, one at a time. The result says whether the sheet closes. */
const order = (sheet: MemberSheetFacts, command: (onResult: (closes: boolean) => void) => KVAbsActionCmd) =>
  online(() => {
    const { ordered, close } = sheet;
    if (ordered.current) return;
    ordered.current = true;
    const onResult = (closes: boolean) => {
      ordered.current = closes;
      if (closes) close();
    };
    run(sheet, command(onResult));
  });

function remove(sheet: MemberSheetFacts): MemberItem {
  return {
    id: "remove",
    icon: "meetting/meeting_remove_user_icon",
    text: "Meeting_remove",
    onTap: order(sheet, (onResult) => {
      reportMemberAction(sheet, 5);
      return KVActionCmdKickOff(sheet.member.userId, onResult);
    }),
  };
}

function setHost(sheet: MemberSheetFacts): MemberItem {
  return {
    id: "host",
    icon: "meetting/meeting_set_host_icon",
    text: "Meeting_set_host",
    onTap: order(sheet, (onResult) =>
      KVActionCmdAssignHost(sheet.member.userId, (isSetHostSuccess) => {
        onResult(isSetHostSuccess);
        reportMemberAction(sheet, 6, { isSetHostSuccess });
      }),
    ),
  };
}

function chat({ room, member, close }: MemberSheetFacts): MemberItem[] {
  if (member.isPhoneUser) return [];
  const onTap = online(() => {
    close();
    room.imMessageBaseModel.draft.writeTo(member.userId);
    unawaited(openDoor("roomChat", {}, room.context), "MemberSheet");
  });
  return [{ id: "chat", icon: "livingRoom/authButtons/auth_icon_chat", text: "Meet_Action_Chat", onTap }];
}

/** Not available during a share, which already fills the room. */
function fullScreen(sheet: MemberSheetFacts): MemberItem[] {
  const { room, member, isInList, close } = sheet;
  const { self, video, share } = room.dataModel;
  if (isInList || share.isSharing || member.isPhoneUser) return [];
  const isFull = video.fullScreenId === member.userId;
  const onTap = online(() => {
    run(sheet, KVActionCmdFullScreen(isFull ? undefined : member.userId));
    if (self.isHost && !member.isSelf) close();
  });
  return [
    {
      id: "fullScreen",
      ...(isFull
        ? { icon: "livingRoom/actionButtons/action_cancel_all_screen_icon", text: "Meeting_cancel_all_screen" }
        : { icon: "livingRoom/actionButtons/action_all_screen_icon", text: "Meeting_all_screen" }),
      onTap,
    },
  ];
}

const membersDevices = {
  camera: {
    invite: KVActionCmdHostOpenCamera,
    take: { icon: "livingRoom/actionButtons/action_camera_ban", text: "Meet_Action_CloseCamera" },
    give: { icon: "livingRoom/actionButtons/action_camera_normal", text: "Meet_Action_OpenCamera" },
    clickIndex: 7,
  },
  microphone: {
    invite: KVActionCmdHostOpenMic,
    take: { icon: "livingRoom/actionButtons/action_mic_ban", text: "Meet_Action_CloseMic" },
    give: { icon: "livingRoom/actionButtons/action_mic_normal", text: "Meet_Action_OpenMic" },
    clickIndex: 8,
  },
} as const;

/** Takes away the right to a device, or asks the member to switch it on. */
function membersDevice(sheet: MemberSheetFacts, device: Device): MemberItem {
  const { member, close } = sheet;
  const { invite, take, give, clickIndex } = membersDevices[device];
  const hasRight = member.may(device);
  const onTap = online(() => {
    reportMemberAction(sheet, clickIndex);
    run(sheet, hasRight ? KVActionCmdTakeDevice(member, device) : invite(member));
    close();
  });
  return { id: device, ...(hasRight ? take : give), onTap };
}

function share(sheet: MemberSheetFacts): MemberItem {
  const { member } = sheet;
  const { hasPresentationAuth: mayShare } = member;
  const onTap = order(sheet, (onResult) => {
    reportMemberAction(sheet, 9);
    return KVActionCmdAllowShare(member, !mayShare, () => onResult(true));
  });
  return {
    id: "share",
    ...(mayShare
      ? { icon: "livingRoom/actionButtons/action_share_disable", text: "Meet_Action_CancelAllowShare" }
      : { icon: "livingRoom/authButtons/auth_icon_share", text: "Meeting_allow_share_to_every_one" }),
    onTap,
  };
}

const ownDevices = {
  camera: {
    tap: KVActionCmdSelfTapCameraBtn,
    clickIndex: 2,
    on: { icon: "livingRoom/actionButtons/action_close_camera_icon", text: "Camera_off" },
    off: { icon: "livingRoom/actionButtons/action_open_camera_icon", text: "Room_open_camera" },
    barred: { icon: "livingRoom/actionButtons/action_open_camera_icon", text: "Room_open_camera" },
    asking: { icon: "livingRoom/tabbar_camera_apply", text: "Room_cancel_camera", iconSize: 30 },
    askingInList: { icon: "livingRoom/icon_meeting_camera_apply" },
  },
  microphone: {
    tap: KVActionCmdTapMicBtn,
    clickIndex: 1,
    on: { icon: "livingRoom/actionButtons/action_close_mirco_icon", text: "Room_close_micro" },
    off: { icon: "livingRoom/actionButtons/action_open_micro_icon", text: "Room_open_mirco" },
    barred: { icon: "livingRoom/actionButtons/action_open_micro_icon", text: "Room_Mic_apply" },
    asking: { icon: "livingRoom/tabbar_microphone_apply", text: "Room_Cancel_Mic_apply", iconSize: 30 },
    askingInList: { icon: "livingRoom/icon_meeting_microphone_apply" },
  },
} as const;

/** Works without a network, too, like the bar's buttons: the user can always switch his devices off. */
function ownDevice(sheet: MemberSheetFacts, device: Device): MemberItem {
  const item = ownDevices[device];
  const standing = ownDeviceStanding(sheet.room.dataModel, device);
  const onTap = () => {
    reportMemberAction(sheet, item.clickIndex);
    run(sheet, item.tap);
  };
  // The list's sheet is white and needs another picture.
  return { id: device, ...item[standing], ...(standing === "asking" && sheet.isInList && item.askingInList), onTap };
}
