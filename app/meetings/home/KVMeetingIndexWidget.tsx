import { observer } from "mobx-react-lite";
import { KVBackgroundButton } from "../../components/buttons/KVBackgroundButton";
import { Picture, type PictureProps } from "../../components/pictures/Picture";
import { mayAct } from "../../core/ClickUtil";
import { type Doors, hasDoor, openDoor } from "../../core/navigation/doors";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVIndexReport } from "../../core/reports/KVIndexReport";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { quickStart } from "../quickStart";
import styles from "./KVMeetingIndexWidget.module.css";

interface Action {
  /** What it leads to. As long as that is shut, there is no button. */
  door?: keyof Doors;
  title: TextKey;
  /** Stands under the Chinese title. */
  english: string;
  picture: PictureProps["name"];
  onTap: () => void;
}

const actions: readonly Action[] = [
  {
    door: "scheduleMeeting",
    title: "sign_meeting_start_creating",
    english: "Schedule",
    picture: "meetting/home_create_meeting",
    onTap() {
      KVAppsFlyerReporter.reportArrangeMeetingClick();
      KVMeetingReport.reportArrangeMeetingClick();
      if (!mayAct({ offline: "Sign_bad_network" })) return;
      void openDoor("scheduleMeeting", {});
      KVIndexReport.reportClickCreateMeet();
    },
  },
  {
    title: "Sign_quick_start",
    english: "Quick Start",
    picture: "meetting/home_fast_join",
    onTap() {
      void quickStart();
      KVAppsFlyerReporter.reportStartMeetingClick();
      KVMeetingReport.reportQuickStart();
      KVIndexReport.reportClickQuickStart();
    },
  },
  {
    title: "Sign_join_meeting",
    english: "Join Meeting",
    picture: "meetting/home_join_meeting",
    onTap() {
      if (!mayAct({ offline: "Sign_bad_network" })) return;
      void openDoor("joinMeeting", { showMeetingIdInput: true, source: "fromJoinMeeting" });
      KVAppsFlyerReporter.reportJoinMeetingClick();
      KVMeetingReport.reportJoinMeeting();
      KVIndexReport.reportClickJoinMeet();
    },
  },
];

/** The first of the home tabs. */
export const KVMeetingIndexWidget = observer(function KVMeetingIndexWidget() {
  return (
    <main className={styles.home}>
      <h1>{getLocale("sign_tab_meeting")}</h1>
      <div className={styles.actions}>
        {actions
          .filter(({ door }) => !door || hasDoor(door))
          .map((action) => (
            <ActionButton key={action.title} {...action} />
          ))}
      </div>
    </main>
  );
});

const ActionButton = observer(function ActionButton({ title, english, picture, onTap }: Action) {
  return (
    <KVBackgroundButton
      className={styles.action}
      borderRadius={5}
      normalBgColor="var(--mainBgLowColor)"
      highlightBgColor="var(--mainBgHighlightColor)"
      onTap={onTap}
    >
      <strong>{getLocale(title)}</strong>
      {KVLocale.of().isZh && <span>{english}</span>}
      <Picture name={picture} size={40} />
    </KVBackgroundButton>
  );
});
