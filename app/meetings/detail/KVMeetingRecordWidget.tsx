import { observer } from "mobx-react-lite";
import { Suspense, use } from "react";
import type { MeetingSummaryInfo, MtgMemberAction } from "../../../protocol/generated/global_pb";
import { BottomSheet, showBottomSheet } from "../../components/dialogs/BottomSheet";
import { DialogSlot } from "../../components/dialogs/DialogSlot";
import { FadingCircle } from "../../components/motion/FadingCircle";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { KVLogger } from "../../core/log/KVLogger";
import { getLocale } from "../../core/texts/KVLocale";
import { TimeUtil } from "../../core/time/TimeUtil";
import { KVMeetingPBModel } from "../KVMeetingPBModel";
import styles from "./KVMeetingRecordWidget.module.css";

const slot = new DialogSlot();

interface Stay {
  joinTime: string;
  day: string;
  hours: string;
  duration: string;
}

/** Opens a sheet with the times at which the user joined and left a past meeting. */
export function showRecordAlert(meeting: MeetingSummaryInfo): void {
  const stays = askForStays(meeting.meetingId);
  slot.show(() =>
    showBottomSheet(() => <KVMeetingRecordWidget meeting={meeting} stays={stays} />, {
      label: getLocale("Meeting_info"),
      barrierColor: "#00000066",
    }),
  );
}

const KVMeetingRecordWidget = observer(function KVMeetingRecordWidget({
  meeting: { title, meetingId },
  stays,
}: {
  meeting: MeetingSummaryInfo;
  stays: Promise<Stay[] | undefined>;
}) {
  return (
    <BottomSheet foot={null} className={styles.sheet}>
      <h2>{getLocale("Meeting_info")}</h2>
      <ItemDetail title={getLocale("Meeting_normal_topic")} value={title} height={50} />
      <ItemDetail title={getLocale("Sign_login_meetingid")} value={meetingId} height={50} />
      <h2>{getLocale("Meeting_my_record")}</h2>
      <div className={styles.stays}>
        <Suspense fallback={<FadingCircle size={40} />}>
          <Stays stays={stays} />
        </Suspense>
      </div>
    </BottomSheet>
  );
});

function Stays({ stays }: { stays: Promise<Stay[] | undefined> }) {
  const all = use(stays);
  if (!all) return <p>{getLocale("Refresh_fail")}</p>;
  return (
    <ul>
      {all.map(({ joinTime, day, hours, duration }) => (
        <li key={joinTime}>
          <span>{day}</span>
          <span>{hours}</span>
          <span>{duration}</span>
        </li>
      ))}
    </ul>
  );
}

/** Undefined after an error or a refusal. */
async function askForStays(meetingId: string): Promise<Stay[] | undefined> {
  const answer = await KVMeetingPBModel.reqMeetingRecord(meetingId);
  return answer?.rescode === 0 ? answer.memberAction.flatMap(readStay) : undefined;
}

/** In the servers' time. A stay with unreadable times is left out. */
function readStay({ joinTime, leaveTime }: MtgMemberAction): Stay[] {
  try {
    const day = TimeUtil.getDateDay(joinTime);
    const hours = TimeUtil.getHourAndMin(joinTime, leaveTime);
    return [{ joinTime, day, hours, duration: TimeUtil.getShowDuration(joinTime, leaveTime) }];
  } catch {
    KVLogger.logError(`A stay from "${joinTime}" to "${leaveTime}"`, "TMeeting");
    return [];
  }
}
