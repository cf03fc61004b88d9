import { joinCodes } from "../../../protocol/joinCodes";
import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { KVConfig } from "../../core/KVConfig";
import { KVLogger, printCostTime } from "../../core/log/KVLogger";
import { KVDeviceInfo } from "../../core/phone/KVDeviceInfo";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { TallyoInit } from "../../core/reports/TallyoInit";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { packageFacts } from "../../platform/device/packageFacts";
import { pause } from "../../platform/pause";
import { KVCodeConvertMsgHelper } from "../../requests/KVCodeConvertMsgHelper";

interface KVJoinChattoResult {
  ok: boolean;
  isWrongPassword: boolean;
  /** The reason for a failure, in the user's language. */
  message: string;
}

const noAnswer = -1;
const maxRetries = 2;
const retryPause = 500;

/** Enters the meeting's chat room, which checks the password. This is how a user enters a meeting. */
export const KVChattoJoinLogic = {
  async chattoJoinRoom(
    roomId: string,
    { meetingId, pwd = "" }: { meetingId: string; pwd?: string | undefined },
  ): Promise<KVJoinChattoResult> {
    const extra = {
      MeetingID: meetingId,
      JoinPasswd: pwd,
      lcid: KVConfig.serviceLanguage(),
      AppVer: packageFacts.version,
      AppType: String(KVConfig.getAppType()),
      DeviceType: KVDeviceInfo.deviceName ?? "",
      deviceid: await TallyoInit.deviceID(),
      UidAreaCode: String(signedIn.areaCode),
    };
    for (let retryCount = 0; ; retryCount += 1) {
      const start = performance.now();
      const { success, code, message } = await PortixChatto.joinChatRoom({ chatRoomId: roomId, extra });
      printCostTime(start, "chattoJoinedTime");
      KVMetricsReporter.reportChattoJoinRoom(code);
      const facts = `code = ${code},  roomId: ${roomId}, meetingId:${meetingId}, retryCount = ${retryCount}`;
      KVLogger.logInfo(`chattoJoinRoom respMsg : ${message}, ${facts}`, "KVChattoJoinLogic");
      if (success) return { ok: true, isWrongPassword: false, message: "" };

      KVMeetingReport.reportJoinCallbackShow(2, { code: `chatto 返回失败 ${code}` });
      // Just after the sign-in, the chat is not open yet.
      if (code !== joinCodes.chatNotOpen || retryCount === maxRetries) {
        const reason = code === noAnswer ? getLocale("Sign_bad_network") : message;
        const isWrongPassword = code === joinCodes.wrongPassword;
        return { ok: false, isWrongPassword, message: KVCodeConvertMsgHelper.codeToMessage(code, reason) };
      }
      await pause(retryPause);
    }
  },
};
