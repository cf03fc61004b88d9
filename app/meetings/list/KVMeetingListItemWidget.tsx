import { observer } from "mobx-react-lite";
import buttons from "../../components/buttons/buttons.module.css";
import { Picture } from "../../components/pictures/Picture";
import { mayAct } from "../../core/ClickUtil";
import { openDoor } from "../../core/navigation/doors";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { getLocale } from "../../core/texts/KVLocale";
import { TimeUtil } from "../../core/time/TimeUtil";
import { type KVMeetingClickFrom, showMeetingDetail } from "../detail/KVMeetingDetailWidget";
import { MeetingListExtension } from "../MeetingListExtension";
import styles from "./KVMeetingListItemWidget.module.css";
import type { TimedMeeting } from "./MeetingIndexExtension";
import { meetingSign } from "./meetingSign";

/** The tabs that show rows. `from` is the tab's number in the reports. */
const places = {
  home: { from: 1, source: "fromRecord", joinSource: "fromListJoin" },
  agenda: { from: 2, source: "fromList", joinSource: "fromAgendaJoin" },
} as const;

export type MeetingRowPlace = keyof typeof places;

/** Not `composes` in the styles: it would copy those of the kit, and the copy would override those of other pages. */
const action = `${buttons.background} ${styles.action}`;

/** One meeting of a list. */
export const KVMeetingListItemWidget = observer(function KVMeetingListItemWidget({
  meeting,
  begin,
  place,
}: TimedMeeting & { place: MeetingRowPlace }) {
  const { meetingId, title, status } = meeting;
  const { from, source, joinSource } = places[place];
  const isAgenda = place === "agenda";
  const open = (clickFrom: KVMeetingClickFrom) =>
    showMeetingDetail(meeting, { from, source, clickFrom: isAgenda ? undefined : clickFrom });
  const invite = () => {
    KVShareReport.reportSharePageShow(from);
    if (isAgenda) KVMeetingReport.reportNewMeetingAgendaClickInvite(meetingId);
    open("invite");
  };
  const join = () => {
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    void openDoor("joinMeeting", { meetingId, showMeetingIdInput: false, source: joinSource });
    if (isAgenda) KVMeetingReport.reportNewMeetingAgendaClickJoin(meetingId);
  };
  return (
    <div className={styles.row}>
      <div className={styles.card}>
        {/* Covers the whole card, below the other buttons. */}
        <button type="button" className={styles.open} onClick={() => open("list")}>
          <bdi className={styles.title}>{title}</bdi>
          {drawTime({ meeting, begin })}
        </button>
        {(status === 0 || status === 1) && (
          <button type="button" aria-description={title} className={`${action} ${styles.invite}`} onClick={invite}>
            {getLocale("Sign_action_invite")}
          </button>
        )}
        <button type="button" aria-description={title} className={`${action} ${styles.join}`} onClick={join}>
          {getLocale("Sign_action_join")}
        </button>
      </div>
    </div>
  );
});

/** Not a component, for speed: a fast scroll renders dozens of rows at once. */
function drawTime({ meeting, begin }: TimedMeeting) {
  const { cycle, duration } = meeting;
  const sign = meetingSign(meeting);
  return (
    <span className={styles.time}>
      {cycle === 0 ? (
        TimeUtil.formatDurationTime(begin, duration)
      ) : (
        <>
          <Picture name="meetting/meeting_weekend_clock" size={17} />
          {`${MeetingListExtension.cycleString(cycle, begin)} ${MeetingListExtension.timeString(begin)}`.trim()}
        </>
      )}
      {sign && (
        <span className={sign.isAnnounced ? `${styles.sign} ${styles.announced}` : styles.sign}>
          {getLocale(sign.text)}
        </span>
      )}
    </span>
  );
}
