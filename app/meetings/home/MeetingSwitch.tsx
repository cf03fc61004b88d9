import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { showMeetingSwitchAlert } from "../../components/dialogs/meetingDialogs";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { KVMeetingUtil, type MeetingSwitchType } from "../KVMeetingUtil";
import styles from "./MeetingSwitch.module.css";

const names: Record<MeetingSwitchType, TextKey> = { latest: "Sign_meeting_latest", weekend: "Sign_meeting_weekend" };

/** Shows which of the two lists is open, and lets the user switch. */
export const MeetingSwitch = observer(function MeetingSwitch({ scrollToTop }: { scrollToTop: () => void }) {
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const open = () => {
    // Scroll first: the popup opens at the button's position.
    scrollToTop();
    const popup = showMeetingSwitchAlert(
      button.current as HTMLElement,
      () => (
        <KVMeetingSwitchWidget
          onSwitch={(type) => {
            popup.remove();
            switchTo(type);
          }}
        />
      ),
      { label: getLocale("Sign_meeting_arrangement"), dismissCallBack: () => setOpen(false) },
    );
    setOpen(true);
  };
  return (
    <div className={styles.row}>
      <h2>{getLocale("Sign_meeting_arrangement")}</h2>
      <button ref={button} type="button" aria-haspopup="dialog" aria-expanded={isOpen} onClick={open}>
        {getLocale(names[KVMeetingUtil.currentListType])}
        <Picture name={isOpen ? "meetting/meeting_latest_up" : "meetting/meeting_latest_down"} />
      </button>
    </div>
  );
});

const KVMeetingSwitchWidget = observer(function KVMeetingSwitchWidget({
  onSwitch,
}: {
  onSwitch: (type: MeetingSwitchType) => void;
}) {
  return (
    <div className={styles.popup}>
      {(["latest", "weekend"] as const).map((type) => {
        const isChosen = type === KVMeetingUtil.currentListType;
        return (
          <button key={type} type="button" aria-current={isChosen || undefined} onClick={() => onSwitch(type)}>
            {getLocale(names[type])}
            {isChosen && <Picture name="meetting/meeting_switch_checkbox" />}
          </button>
        );
      })}
    </div>
  );
});

function switchTo(type: MeetingSwitchType): void {
  if (type === KVMeetingUtil.currentListType) return;
  KVMeetingUtil.showList(type);
  void KVMeetingUtil.refreshMeeting({ fromStart: true });
}
