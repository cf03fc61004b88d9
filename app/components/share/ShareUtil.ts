import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { PortixShare, ShareChannel } from "../../bridges/PortixShare";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { shareOnlyId } from "../../core/shareOnlyId";
import { signedIn } from "../../core/signedIn";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { clipboard } from "../../platform/clipboard";
import { isAndroid } from "../../platform/device/platformKind";
import { UConfigModel } from "../../session/remoteConfig/UConfigModel";
import { UserInfo } from "../../session/UserInfo";
import { invitationText } from "./invitationText";
import type { ShareApp } from "./ShareApp";
import { downloadShareLink, meetingShareLink } from "./shareLinks";

const tag = "TShare";

/**
 * The numbers of the apps: for the share SDK, in a meeting's link, in the personal link and the reports (where 1 is a
 * copied text), and in the personal link of an invitation to the app.
 */
const numbers = {
  wechat: { sdk: ShareChannel.WeChatFriend, meetingLink: 2, share: 3, download: 1 },
  qq: { sdk: ShareChannel.QQFriend, meetingLink: 1, share: 2, download: 4 },
  dingtalk: { sdk: ShareChannel.DingTalkFriend, meetingLink: 3, share: 4, download: 2 },
} satisfies Record<ShareApp, object>;
const copied = 1;

/** The codes for a missing app: WeChat or QQ, and DingTalk. */
const unreachable = [30_001, 300_001];

interface Card {
  title: string;
  text: string;
  url: string;
}

/**
 * Invites others. `from` is the number of the place in the app, see `KVShareReport`. Must be called within the tap:
 * only then does the browser open its share sheet or copy a text.
 */
export const ShareUtil = {
  /** Hands an invitation to the meeting to another app, and shows the result. */
  shareMeetingTo(app: ShareApp, meeting: MeetingSummaryInfo, from: number): void {
    const { share, meetingLink } = numbers[app];
    const personalLink = shareOnlyId(signedIn.uid, share, from);
    KVShareReport.reportShareCallback(share, from, meeting.meetingId, personalLink);
    const title = getLocale("Meeting_nofication");
    const url = meetingShareLink(meeting, meetingLink, personalLink);
    unawaited(handOver(app, { title, text: cardText(meeting.title), url }), tag);
  },

  /** Hands an invitation to the app itself to another app, and shows the result. */
  shareDownloadTo(app: ShareApp, from: number): void {
    const { share, download } = numbers[app];
    const personalLink = shareOnlyId(signedIn.uid, download, from);
    KVShareReport.reportShareCallback(share, from, "0", personalLink);
    const title = getLocale("Meeting_recommend_kestova");
    const text =
      UConfigModel.uConfigStore.uConfig.inviteDownload?.actionAlert || getLocale("Kestova_invite_desciption");
    unawaited(handOver(app, { title, text, url: downloadShareLink(personalLink) }), tag);
  },

  /** Answers whether the invitation is on the clipboard. */
  copyInvitation(meeting: MeetingSummaryInfo, from: number, meetingUrl?: string): Promise<boolean> {
    const personalLink = shareOnlyId(signedIn.uid, copied, from);
    KVShareReport.reportShareCallback(copied, from, meeting.meetingId, personalLink);
    return clipboard.write(invitationText(meeting, meetingUrl));
  },
};

function cardText(meetingTitle: string): string {
  const user = getLocale("Meeting_user", "");
  const nick = UserInfo.userInfo.nick || signedIn.uid;
  const invite = getLocale("Meeting_invite_join");
  const download = getLocale("Meeting_download_join");
  return KVLocale.of().isEn
    ? `${user} ${nick} ${invite} 【${meetingTitle}】，${download}`
    : `${user}${nick}${invite}【${meetingTitle}】，${download}!`;
}

async function handOver(app: ShareApp, { title, text, url }: Card): Promise<void> {
  // Chat apps end a link at its first space.
  const link = new URL(url).href;
  const { success, code, message } = await PortixShare.shareWithChanel({
    channel: numbers[app].sdk,
    title,
    subTitle: text,
    content: text,
    url: link,
  });
  KVLogger.logInfo(`${app} shareResponse ${code} ${message}`, tag);
  const isDingTalk = app === "dingtalk";
  if (success) KVToast.show(getLocale(isDingTalk && isAndroid() ? "Dingding_is_launching" : "Share_success"));
  else if (unreachable.includes(code)) {
    const isCopied = await clipboard.write(`${text}\n${link}`);
    KVToast.show(getLocale(isCopied ? "Meeting_copy_success" : "Share_fail"));
  } else if (isDingTalk) KVToast.show(getLocale("Share_fail"));
}
