import type { ReactNode } from "react";
import type { MeetingSummaryInfo } from "../../../../protocol/generated/global_pb";
import type { ShareApp } from "../../../components/share/ShareApp";
import { ShareTargets } from "../../../components/share/ShareTargets";
import { ShareUtil } from "../../../components/share/ShareUtil";
import { KVToast } from "../../../core/KVToast";
import { unawaited } from "../../../core/log/KVLogger";
import { getLocale } from "../../../core/texts/KVLocale";

const pictures = {
  wechat: "livingRoom/share_wx_icon",
  qq: "livingRoom/share_qq_icon",
  dingtalk: "livingRoom/share_dingding_icon",
  copy: "livingRoom/share_copy_icon",
} as const;

interface InvitationTargetsProps {
  meetingData: MeetingSummaryInfo;
  meetingUrl: string;
  /** The number of the place that the invitation was sent from, for links and reports. */
  from: number;
  onShared?: (target: ShareApp | "copy") => void;
  /** An additional button. */
  children?: ReactNode;
  className?: string | undefined;
}

/** The apps that an invitation can be sent with, and a button to copy it. */
export function InvitationTargets({ meetingData, meetingUrl, from, onShared, ...row }: InvitationTargetsProps) {
  const copy = async () => {
    const isCopied = await ShareUtil.copyInvitation(meetingData, from, meetingUrl);
    KVToast.show(getLocale(isCopied ? "Meeting_copy_success" : "Share_fail"));
  };
  const share = (target: ShareApp | "copy") => {
    if (target === "copy") unawaited(copy(), "TShare");
    else ShareUtil.shareMeetingTo(target, meetingData, from);
    onShared?.(target);
  };
  return <ShareTargets {...row} pictures={pictures} onTap={share} />;
}
