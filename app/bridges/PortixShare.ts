import { answer } from "./wire/answers";
import { bridge } from "./wire/bridge";
import { optional, text, texts } from "./wire/kinds";

export enum ShareChannel {
  WeChatFriend = 1,
  QQFriend = 3,
  DingTalkFriend = 5,
}

export enum SharePlatform {
  dingTalk = 2,
}

/** Hands an invitation to another app. Code 30001: WeChat or QQ is missing; 300001: DingTalk is missing. */
export const PortixShare = bridge(
  { channel: "portix_share" },
  {
    /** These ids are public. The secrets that belong to them stay with the service. */
    init: { args: { wxAppId: text, wxSecret: () => "", qqAppId: text, dingdingAppId: text }, reply: answer },
    /** Code 0: the user can share there. */
    checkShareCapability: { args: { platform: (platform: SharePlatform): number => platform }, reply: answer },
    shareWithChanel: {
      method: "shareWithPlatform",
      args: {
        channel: (channel: ShareChannel): number => channel,
        title: optional(text),
        subTitle: optional(text),
        content: optional(text),
        url: optional(text),
        /** Addresses or paths. */
        shareImagePaths: optional(texts),
        shareImages: optional((images: readonly Uint8Array[]) => images),
        localVideoPath: optional(text),
        extendInfo: optional((info: Readonly<Record<string, string>>) => info),
      },
      reply: answer,
    },
  },
);
