import type { PictureName } from "../../components/pictures/pictures";
import { mayAct } from "../../core/ClickUtil";
import { openDoor } from "../../core/navigation/doors";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVIndexReport } from "../../core/reports/KVIndexReport";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { quickStart } from "../quickStart";

export interface HomeAction {
  title: TextKey;
  /** Shown under the Chinese title. */
  english: string;
  picture: PictureName;
  /** For the bar that replaces the large buttons once the list is scrolled. */
  smallPicture: PictureName;
  /** Some reports count only taps on the large buttons. Taps on the bar are reported even without a network. */
  onTap: (isInBar: boolean) => void;
}

const schedule: HomeAction = {
  title: "sign_meeting_start_creating",
  english: "Schedule",
  picture: "meetting/home_create_meeting",
  smallPicture: "meetting/stable_create",
  onTap(isInBar) {
    KVAppsFlyerReporter.reportArrangeMeetingClick();
    KVMeetingReport.reportArrangeMeetingClick();
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    void openDoor("scheduleMeeting", {});
    if (!isInBar) KVIndexReport.reportClickCreateMeet();
  },
};

const start: HomeAction = {
  title: "Sign_quick_start",
  english: "Quick Start",
  picture: "meetting/home_fast_join",
  smallPicture: "meetting/stable_quick",
  onTap(isInBar) {
    void quickStart();
    KVAppsFlyerReporter.reportStartMeetingClick();
    KVMeetingReport.reportQuickStart();
    if (!isInBar) KVIndexReport.reportClickQuickStart();
  },
};

const join: HomeAction = {
  title: "Sign_join_meeting",
  english: "Join Meeting",
  picture: "meetting/home_join_meeting",
  smallPicture: "meetting/stable_join",
  onTap(isInBar) {
    const mayJoin = mayAct({ offline: "Sign_bad_network" });
    if (mayJoin || isInBar) {
      KVAppsFlyerReporter.reportJoinMeetingClick();
      KVMeetingReport.reportJoinMeeting();
    }
    if (!mayJoin) return;
    void openDoor("joinMeeting", { showMeetingIdInput: true, source: "fromJoinMeeting" });
    if (!isInBar) KVIndexReport.reportClickJoinMeet();
  },
};

/** The actions of the home tab. */
export const homeActions: readonly HomeAction[] = [schedule, start, join];
