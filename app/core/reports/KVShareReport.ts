import { event } from "./KVReporter";

/**
 * Sources: 1 the home list, 2 the agenda, 4 the me tab, 5 the meeting room. Channels: 1 a copied link, 2 QQ, 3 WeChat,
 * 4 DingTalk.
 */
export const KVShareReport = {
  reportSharePageShow: event("10401/0001", (source: number) => ({ key3: source })),
  reportShareCallback: event("10401/0002", (channel: number, source: number, meetingId: string, link: string) => ({
    key1: channel,
    key3: source,
    key4: meetingId,
    key5: link,
  })),
  reportComeback: event("10401/0003", (shareUid: string, link: string) => ({ key1: shareUid, key5: link })),
};
