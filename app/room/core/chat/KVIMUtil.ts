import { Rescode } from "../../../../protocol/generated/global_pb";
import { KVMessageContentManager } from "../../../../protocol/KVMessageContentManager";
import { ContentType } from "../../../bridges/chatto/messages";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVLogger } from "../../../core/log/KVLogger";
import { getLocale } from "../../../core/texts/KVLocale";
import { TimeUtil } from "../../../core/time/TimeUtil";
import { askTwice } from "../../../requests/askTwice";
import { KVCodeConvertMsgHelper } from "../../../requests/KVCodeConvertMsgHelper";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import { everybody } from "./KVIMContentBean";

const forbiddenWord = Rescode.SensitiveWord_Against_Rules;
const noAnswer = -1;

/** In milliseconds. */
const timeStaysClear = 5 * 60_000;

/**
 * The last time shown in the chat, and when its day ends. Kept because converting times is slow and comparing them is
 * not.
 */
export interface ShownTime {
  readonly timestamp: number;
  readonly nextDay: number;
}

interface TextMessage {
  /** The service delivers messages with the same `uuid` only once. */
  uuid: string;
  msg: string;
  receiverRoomId: string;
  receiverUid: string;
}

export const KVIMUtil = {
  /** Asks the service whether a text is allowed. Returns why not, or `undefined`. */
  async isValidContent(text: string): Promise<string | undefined> {
    const answer = await askTwice(() => RoomRequestModel.checkIsSensitiveWord(text));
    return refusalOf(answer?.rescode ?? noAnswer, answer?.description);
  },

  /** Sends a line to everybody, or to one member. Returns why it failed, or `undefined`. */
  async sendTextMessage({ uuid, msg, receiverRoomId, receiverUid }: TextMessage): Promise<string | undefined> {
    // Safe to retry: if only the answer was lost, the service recognises the `uuid`.
    const answer = await askTwice(async () => {
      const { success, code, message } = await PortixChatto.sendMessage({
        uuid,
        receiver: { type: "ChatRoom", id: receiverRoomId },
        chatContent: {
          dataType: ContentType.Signal,
          content: KVMessageContentManager.packageContent(msg),
          ...(receiverUid !== everybody && { user: { type: "User", id: receiverUid } }),
        },
      });
      KVLogger.logDebug(`sendMessage", "code：${code}`, "KVIMUtil");
      if (success) return { code: 0, message };
      return code && code !== noAnswer ? { code, message } : undefined;
    });
    return refusalOf(answer?.code ?? noAnswer, answer?.message);
  },

  /** The time to show above a line: none soon after the last one, and with the date only on a new day. */
  getTipTime(timestamp: number, last?: ShownTime): string {
    if (!last || timestamp >= last.nextDay) return TimeUtil.formatTime(timestamp, { pattern: "yyyy-MM-dd HH:mm" });
    return timestamp - last.timestamp < timeStaysClear ? "" : TimeUtil.formatTime(timestamp, { pattern: "HH:mm" });
  },
};

function refusalOf(code: number, description = ""): string | undefined {
  if (code === 0) return undefined;
  if (code === forbiddenWord) return getLocale("Meeting_word_not_right");
  if (code === noAnswer) return getLocale("Sign_bad_network");
  return KVCodeConvertMsgHelper.codeToMessage(code, description);
}
