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

const forbiddenWord = 3640011;
const noAnswer = -1;

/** In milliseconds. */
const timeStaysClear = 5 * 60_000;

/** The last time that the chat shows, and when its day ends: to convert times is slow, to compare them is not. */
export interface ShownTime {
  readonly timestamp: number;
  readonly nextDay: number;
}

interface TextMessage {
  /** The service passes on only once what bears the same one. */
  uuid: string;
  msg: string;
  receiverRoomId: string;
  receiverUid: string;
}

export const KVIMUtil = {
  /** Asks whether a text may be said. Answers why not. */
  async isValidContent(text: string): Promise<string | undefined> {
    const answer = await askTwice(() => RoomRequestModel.checkIsSensitiveWord(text));
    return refusalOf(answer?.rescode ?? noAnswer, answer?.description);
  },

  /** Sends a line to the whole room, or to one member alone. Answers why it has not gone out, if so. */
  async sendTextMessage({ uuid, msg, receiverRoomId, receiverUid }: TextMessage): Promise<string | undefined> {
    // If only the answer was lost, the others have read the line. The service knows it again.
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

  /** The time to show above a line: none soon after the last one, and the day only where it is another. */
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
