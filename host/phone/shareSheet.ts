import type { ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";

/** DingTalk has its own numbers as a platform and as a channel. */
const dingTalk = { platform: 2, channel: 5 };
const missing = { dingTalk: 300_001, others: 30_001 };
const closedByUser = 1;

/** "portix_share": all other apps open through the browser's share sheet. */
export const shareSheet: ChannelSide = {
  init: () => answer(0),
  checkShareCapability: ({ platform }) =>
    answer("share" in navigator ? 0 : platform === dingTalk.platform ? missing.dingTalk : missing.others),

  async shareWithPlatform({ title, content, url, channel }) {
    if (!("share" in navigator)) return answer(channel === dingTalk.channel ? missing.dingTalk : missing.others);
    const texts = { title, text: content, url };
    const data = Object.fromEntries(Object.entries(texts).filter(([, text]) => typeof text === "string" && text));
    try {
      await navigator.share(data);
      return answer(0);
    } catch (error) {
      return answer(closedByUser, String(error));
    }
  },
};

function answer(code: number, message = ""): ValueMap {
  return { success: code === 0, code, message, data: null };
}
