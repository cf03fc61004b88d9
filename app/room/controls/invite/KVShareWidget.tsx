import { reaction } from "mobx";
import type { MeetingSummaryInfo } from "../../../../protocol/generated/global_pb";
import { OlvyDialog } from "../../../components/dialogs/OlvyDialog";
import { invitationText } from "../../../components/share/invitationText";
import { ShareTargets } from "../../../components/share/ShareTargets";
import { ShareUtil } from "../../../components/share/ShareUtil";
import { KVToast } from "../../../core/KVToast";
import { getLocale } from "../../../core/texts/KVLocale";
import { getMeetingSummaryWithMeetingStatus } from "../../core/meetingSummary";
import type { RoomController } from "../../core/RoomController";
import styles from "./KVShareWidget.module.css";

/** Where links and reports say that the invitation came from. */
const from = 6;

const pictures = {
  wechat: "livingRoom/share_wx_icon",
  qq: "livingRoom/share_qq_icon",
  dingtalk: "livingRoom/share_dingding_icon",
  copy: "livingRoom/share_copy_icon",
} as const;

interface KVShareWidgetProps {
  meetingData: MeetingSummaryInfo;
  meetingUrl: string;
}

/** Slides the invitation in from the right. Whatever somebody begins or ends to share closes it. */
export function showSharePopover({ dataModel, context }: RoomController): void {
  const { meetingInfo, meetingUrl, share } = dataModel;
  const meetingData = getMeetingSummaryWithMeetingStatus(meetingInfo);
  if (!meetingData) return;
  const popover = OlvyDialog.show(
    () => <KVShareWidget meetingData={meetingData} meetingUrl={meetingUrl} />,
    {
      label: getLocale("Meeting_invite_member"),
      gravity: "right",
      gravityAnimationEnable: true,
      duration: 300,
      backgroundColor: "none",
      barrierColor: "none",
      dismissCallBack: () => stop(),
    },
    context,
  );
  const stop = reaction(
    () => [share.shareUid, share.kind].join(),
    () => popover.remove(),
  );
}

function KVShareWidget({ meetingData, meetingUrl }: KVShareWidgetProps) {
  const copy = async () => {
    const isCopied = await ShareUtil.copyInvitation(meetingData, from, meetingUrl);
    KVToast.show(getLocale(isCopied ? "Meeting_copy_success" : "Share_fail"));
  };
  return (
    <div className={styles.popover}>
      <h2>{getLocale("Meeting_invite_member")}</h2>
      <p>{invitationText(meetingData, meetingUrl)}</p>
      <ShareTargets
        className={styles.targets}
        pictures={pictures}
        onTap={(target) => (target === "copy" ? void copy() : ShareUtil.shareMeetingTo(target, meetingData, from))}
      />
    </div>
  );
}
