import { Rescode } from "../../protocol/generated/global_pb";
import { joinCodes } from "../../protocol/joinCodes";
import { tryLater } from "../../protocol/tryLater";
import { getLocale } from "../core/texts/KVLocale";
import type { TextKey } from "../core/texts/KVLocaleEn";

/** The texts of the result codes. Several codes share one. */
const texts: Readonly<Record<number, TextKey>> = {
  [Rescode.SUCCESS]: "Server_Success",
  [Rescode.ParamErr]: "Server_Param_Err",
  [Rescode.SysErr]: "Server_Please_Try_Again",
  [Rescode.Meeting_CreateChatRoom]: "Server_Meeting_CreateChatRoom",
  [Rescode.Meeting_Authen]: "Server_Meeting_Authen",
  [Rescode.Meeting_MemberNotExist]: "Server_Meeting_MemberNotExist",
  [Rescode.Meeting_KickOff]: "Server_Meeting_KickOff",
  [Rescode.Meeting_Status]: "Server_Meeting_Status",
  [Rescode.Meeting_ListEnd]: "Server_Meeting_ListEnd",
  [Rescode.Meeting_OutOfScope]: "Server_Meeting_OutOfScope",
  [Rescode.Meeting_RoomBusy]: "Server_Meeting_RoomBusy",
  [Rescode.Meeting_RoomNotExist]: "Server_Meeting_RoomNotExist",
  [Rescode.Meeting_MeetingNotExist]: "Server_Meeting_MeetingNotExist",
  [Rescode.Meeting_MeetingNotSponsor]: "Server_Meeting_MeetingNotSponsor",
  [Rescode.Meeting_MeetingEnd]: "Server_Meeting_MeetingEnd",
  [Rescode.Meeting_MeetingLock]: "Server_Meeting_MeetingLock",
  [Rescode.Meeting_RoomNotMatch]: "Server_Meeting_RoomNotMatch",
  [Rescode.Meeting_MeetingMemberFull]: "Server_Meeting_MeetingMemberFull",
  [Rescode.Meeting_MeetingPasswd]: "Server_Meeting_MeetingPasswd",
  [Rescode.Meeting_MeetingRejoin]: "Server_Meeting_MeetingRejoin",
  [Rescode.Meeting_OtpAuth]: "Server_Meeting_MeetingRejoin",
  [Rescode.Meeting_OutOfBegin]: "Server_Meeting_OutOfBegin",
  [Rescode.Meeting_CallIn]: "Server_Meeting_CallIn",
  [Rescode.Meeting_MediaMemberFull]: "Server_Meeting_MediaMemberFull",
  [Rescode.Meeting_CalleeOffline]: "Server_Meeting_CalleeOffline",
  [Rescode.Meeting_InvalidFixedMeetingId]: "Server_Meeting_InvalidFixedMeetingId",
  [Rescode.Meeting_CallWaiting]: "Server_Meeting_CallWaiting",
  [Rescode.User_NotExist]: "Server_User_NotExist",
  [Rescode.User_No_Login]: "Server_User_No_Login",
  [Rescode.Mobile_Invalid]: "Server_Mobile_Invalid",
  [Rescode.Email_Invalid]: "Server_Email_Invalid",
  [Rescode.NoUser_Updated]: "Server_NoUser_Updated",
  [Rescode.Group_NotExist]: "Server_Group_NotExist",
  [Rescode.Father_Group_NotExist]: "Server_Father_Group_NotExist",
  [Rescode.Group_Authen]: "Server_Group_Authen",
  [Rescode.Group_Not_Allowed_Del]: "Server_Group_Not_Allowed_Del",
  [Rescode.User_Nick_Against_Rules]: "Server_User_Nick_Against_Rules",
  [Rescode.SensitiveWord_Against_Rules]: "Server_SensitiveWord_Against_Rules",
  [Rescode.SN_NotExist]: "Server_SN_NotExist",
  [Rescode.VIDEO_REACH_MAX]: "Server_Video_Reach_Max",
  [Rescode.AUDIO_REACH_MAX]: "Server_Audio_Reach_Max",
  [Rescode.Client_NeedUpdate]: "Server_Client_NeedUpdate",
  [Rescode.PermissionDenied]: "Server_PermissionDenied",
  [Rescode.ParamError]: "Server_Please_Try_Again",
  [Rescode.DBError]: "Server_Please_Try_Again",
  [Rescode.SessionExist]: "Server_SessionExist",
  [Rescode.SessionNotFound]: "Server_SessionNotFound",
  [Rescode.BeyondMaxAuthorLimit]: "Server_BeyondMaxAuthorLimit",
  [Rescode.BeyondMaxAudience]: "Server_BeyondMaxAudience",
  [Rescode.BeyondMaxPageLimit]: "Server_BeyondMaxPageLimit",
  [Rescode.BeyondMaxPaintLimit]: "Server_BeyondMaxPaintLimit",
  [Rescode.PageExist]: "Server_PageExist",
  [Rescode.PageNotFound]: "Server_PageNotFound",
  [Rescode.PaintNotFound]: "Server_Please_Try_Again",
  [Rescode.ServerError]: "Server_Please_Try_Again",
  [Rescode.ServerMaintain]: "Server_Please_Try_Again",
  [tryLater]: "Server_Try_Later",

  // The chat's result codes for a join.
  10000: "Server_Please_Try_Again",
  10001: "Server_Please_Try_Again",
  10002: "Server_Please_Try_Again",
  [joinCodes.wrongPassword]: "Server_Meeting_MeetingPasswd",
  [joinCodes.full]: "Server_Meeting_MeetingMemberFull",
  [joinCodes.locked]: "Server_Meeting_MeetingLock",
  10006: "Server_Client_NeedUpdate",
};

export const KVCodeConvertMsgHelper = {
  /** The text that users see for a result code, or the default if the code has none. */
  codeToMessage(code: number, defaultText: string): string {
    const key = texts[code];
    return key === undefined ? defaultText : getLocale(key);
  },
};
