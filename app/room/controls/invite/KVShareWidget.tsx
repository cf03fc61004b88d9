import { reaction } from "mobx";
import type { MeetingSummaryInfo } from "../../../../protocol/generated/global_pb";
import { OlvyDialog } from "../../../components/dialogs/OlvyDialog";
import { invitationText } from "../../../components/share/invitationText";
import { getLocale } from "../../../core/texts/KVLocale";
import { getMeetingSummaryWithMeetingStatus } from "../../core/meetingSummary";
import type { RoomController } from "../../core/RoomController";
import { InvitationTargets } from "./InvitationTargets";
import styles from "./KVShareWidget.module.css";

/** Where links and reports say that the invitation came from. */
const from = 6;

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
  return (
    <div className={styles.popover}>
      <h2>{getLocale("Meeting_invite_member")}</h2>
      <p>{invitationText(meetingData, meetingUrl)}</p>
      <InvitationTargets className={styles.targets} meetingData={meetingData} meetingUrl={meetingUrl} from={from} />
    </div>
  );
}
