import { observer } from "mobx-react-lite";
import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { MainButton } from "../../components/buttons/MainButton";
import { BottomSheet, showBottomSheet } from "../../components/dialogs/BottomSheet";
import { KVLoading } from "../../components/dialogs/KVLoading";
import { Picture } from "../../components/pictures/Picture";
import { ItemDetail } from "../../components/rows/ItemDetail";
import type { ShareApp } from "../../components/share/ShareApp";
import { ShareTargets } from "../../components/share/ShareTargets";
import { ShareUtil } from "../../components/share/ShareUtil";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { unawaited } from "../../core/log/KVLogger";
import { openDoor } from "../../core/navigation/doors";
import type { JoinMeetingSource } from "../../core/navigation/JoinMeetingSource";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { isInProgress } from "../isInProgress";
import { KVMeetingUtil } from "../KVMeetingUtil";
import { MeetingListExtension } from "../MeetingListExtension";
import { Invitees } from "./Invitees";
import styles from "./KVMeetingDetailWidget.module.css";
import { showShareAlert } from "./KVShareDialog";

/** The part of a row that the user tapped to open the meeting. */
export type KVMeetingClickFrom = "list" | "invite";

interface DetailFacts {
  /** The number of the tab in `KVShareReport`. */
  from: number;
  /** Reported as the source when the user joins from the sheet. */
  source: JoinMeetingSource;
  /** If set, the time that the sheet was open is reported. */
  clickFrom?: KVMeetingClickFrom | undefined;
}

/** Opens a sheet with a meeting's details and actions. */
export function showMeetingDetail(meeting: MeetingSummaryInfo, { clickFrom, ...facts }: DetailFacts): void {
  const start = Date.now();
  const invitees = new Invitees(meeting);
  showBottomSheet(() => <KVMeetingDetailWidget meeting={meeting} invitees={invitees} {...facts} />, {
    label: getLocale("Meeting_info"),
    barrierColor: "#00000066",
    dismissCallBack() {
      if (!clickFrom) return;
      const seconds = Math.trunc((Date.now() - start) / 1000);
      KVMeetingReport.reportNewMeetingInfoShown(meeting.meetingId, clickFrom === "list" ? 1 : 2, seconds);
    },
  });
}

interface KVMeetingDetailWidgetProps extends Omit<DetailFacts, "clickFrom"> {
  meeting: MeetingSummaryInfo;
  invitees: Invitees;
}

const pictures = {
  wechat: "meetting/detail_icon_wechat",
  qq: "meetting/detail_icon_qq",
  dingtalk: "meetting/detail_icon_dingding",
  copy: "meetting/detail_icon_copy",
} as const;

const reportedTargets = { wechat: 1, copy: 2, dingtalk: 3, qq: 4 } as const;

const KVMeetingDetailWidget = observer(function KVMeetingDetailWidget(props: KVMeetingDetailWidgetProps) {
  const { meeting, invitees, from, source } = props;
  const { meetingId, title, originateName, originatorUid } = meeting;
  const page = usePushedPage();
  const mayEdit = originatorUid === signedIn.uid && !isInProgress(meeting);

  const edit = () => {
    page.remove();
    void openDoor("scheduleMeeting", { meetingInfo: meeting });
    KVMeetingReport.reportNewMeetingInfoClickEdit();
  };
  const join = () => {
    page.remove();
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    KVMeetingReport.reportNewMeetingInfoClickJoin();
    void openDoor("joinMeeting", { meetingId, showMeetingIdInput: false, source });
  };
  const invite = async () => {
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    if (!invitees.members) {
      KVLoading.showLoading();
      const refusal = await invitees.load().finally(KVLoading.dismiss);
      if (refusal) KVToast.show(refusal);
    }
    const { members: invited } = invitees;
    if (!invited || !page.isOpen) return;
    const onClosed = () => void invitees.load();
    await openDoor("addressBookInvite", { meetingId, invited, isOnMeeting: isInProgress(meeting), onClosed });
  };
  const share = (target: ShareApp | "copy") => {
    if (target === "copy") {
      // Browsers allow copying only during the tap, so this comes first.
      unawaited(ShareUtil.copyInvitation(meeting, from), "TShare");
      showShareAlert(meeting);
    } else ShareUtil.shareMeetingTo(target, meeting, from);
    KVMeetingReport.reportNewMeetingInfoClickShare(reportedTargets[target]);
  };

  return (
    <BottomSheet
      foot={
        <footer className={styles.foot}>
          <MainButton onTap={join}>{getLocale("Sign_action_join")}</MainButton>
          <div className={styles.share}>
            <p>{getLocale("Invite_join")}</p>
            <ShareTargets pictures={pictures} onTap={share} className={styles.targets} />
          </div>
        </footer>
      }
    >
      <header className={styles.head}>
        <h2>{getLocale("Meeting_info")}</h2>
        {mayEdit && (
          <button type="button" onClick={edit}>
            {getLocale("Normal_edit")}
            <Picture name="meetting/detail_edit_arrow" />
          </button>
        )}
      </header>
      <DetailRow label={getLocale("Meeting_normal_topic")} value={title} />
      <DetailRow label={getLocale("Sign_login_meetingid")} value={meetingId} />
      <DetailRow label={getLocale("Normal_time")} value={timeOf(meeting)} />
      <DetailRow
        label={getLocale("Meeting_creator")}
        value={originateName || getLocale("Meeting_user", originatorUid)}
      />
      <ItemDetail
        title={getLocale("Address_Book_Invite")}
        value={KVMeetingUtil.inviteMemberText(invitees.members?.length)}
        height={48}
        onTap={() => unawaited(invite(), "TMeeting")}
      />
    </BottomSheet>
  );
});

function DetailRow({ label, value }: { label: string; value: string }) {
  return <ItemDetail title={label} value={value} valueColor="var(--maintButtonColor)" valueSize={14} height={48} />;
}

/** By the device's clock. */
function timeOf({ cycle, beginTime, duration }: MeetingSummaryInfo): string {
  const start = TimeUtil.otherZoneToLocalZone(beginTime, serverZone);
  if (cycle !== 0) {
    return `${MeetingListExtension.cycleString(cycle, start)} ${MeetingListExtension.timeString(start)}`;
  }
  return TimeUtil.formatDurationTime(start, duration, {
    divider: ` ${getLocale("Date_to")} `,
    pattern: "yyyy/MM/dd HH:mm",
  });
}
