import { isIOS } from "../../platform/device/platformKind";
import { event } from "./KVReporter";

/** The room's bars and menus. */
export const KVMeetingRoomReport = {
  reportMeetingRoomShow: event(
    "30101/0001",
    ({ isHost = false, isCameraOpen = true, isMicOpen = true, meetingId = "" } = {}) => ({
      key1: isHost,
      key2: isIOS() ? 1 : 2,
      key3: isCameraOpen,
      key4: isMicOpen,
      MeetingID: meetingId,
    }),
  ),
  reportMeetingRoomCameraClick: event(
    "30101/0002",
    ({ hasAuth = true, isCameraOpen = true, isApplyCameraAuth = false } = {}) => ({
      key1: hasAuth,
      key2: isCameraOpen,
      key3: isApplyCameraAuth,
    }),
  ),
  reportMeetingRoomMicClick: event(
    "30101/0003",
    ({ hasAuth = true, isMicOpen = true, isApplyMicAuth = false } = {}) => ({
      key1: hasAuth,
      key2: isMicOpen,
      key3: isApplyMicAuth,
    }),
  ),
  reportMeetingRoomInviteClick: event("30101/0004"),
  reportMeetingRoomInviteTypeButtonClick: event("30101/0005", ({ shareType = 1 } = {}) => ({ key1: shareType })),
  reportMeetingRoomMoreClick: event("30101/0006"),
  reportMeetingRoomMoreActionClick: event(
    "30101/0007",
    ({
      clickIndex = 0,
      isAllBanCamera = false,
      isAllBanMic = false,
      isLocked = false,
      isShareScreen = false,
      isShareWhiteBoard = false,
      shareFrom = 0,
      isBeautyOpen = false,
    } = {}) => ({
      key1: clickIndex,
      key2: isAllBanCamera,
      key3: isAllBanMic,
      key4: isLocked,
      key5: isShareScreen,
      key6: isShareWhiteBoard,
      key7: shareFrom,
      key8: isBeautyOpen,
    }),
  ),
  reportMeetingRoomCloseClick: event("30101/0008"),
  /** 1 left, 2 ended the meeting. */
  reportMeetingRoomCloseActionClick: event("30101/0009", ({ clickType = 0 } = {}) => ({ key1: clickType })),
  reportMeetingRoomShareClick: event("30101/0010", ({ hasAuth = false, isShareSuccess = true } = {}) => ({
    key1: hasAuth,
    key2: isShareSuccess,
  })),
  reportMeetingRoomAILabClick: event("30101/0011"),
  reportMeetingRoomChatClick: event("30101/0012"),
  /** "1" the front camera, "2" the one at the back. */
  reportMeetingRoomCameraSwitchClick: event("30101/0013", (camera: "1" | "2") => ({ key1: camera })),
};

/** The host's requests to open microphone and camera. */
export const KVMeetingAlertReport = {
  reportAlertMicShow: event("30301/0001"),
  reportAlertMicAction: event("30301/0002", ({ action = 0 } = {}) => ({ key1: action })),
  reportAlertCameraShow: event("30301/0003"),
  reportAlertCameraAction: event("30301/0004", ({ action = 0 } = {}) => ({ key1: action })),
};

/** The member list. */
export const KVMeetingRoomMemberReport = {
  reportMemberPageShow: event("30201/0001"),
  reportMemberAlertShow: event("30201/0002", ({ isHost = false, isAlertTargetSelf = false } = {}) => ({
    key1: isHost,
    key2: isAlertTargetSelf ? 1 : 2,
  })),
  reportMemberClickAction: event(
    "30201/0003",
    ({
      clickIndex = 0,
      isHost = false,
      isSelf = false,
      isMicOpen = true,
      isCameraOpen = true,
      originName = "",
      modifyName = "",
      isRemove = false,
      isSetHostSuccess = false,
      isAllowCamera = true,
      isAllowMic = true,
      isAllowShare = false,
      isFullScreen = false,
    } = {}) => ({
      key1: clickIndex,
      key2: isHost,
      key3: isSelf,
      ...(isSelf && { key4: isMicOpen, key5: isCameraOpen, key6: originName, key7: modifyName }),
      ...(isHost && {
        key8: isRemove,
        key9: isSetHostSuccess,
        key10: isAllowCamera,
        key11: isAllowMic,
        key12: isAllowShare,
      }),
      key13: isFullScreen,
    }),
  ),
};
