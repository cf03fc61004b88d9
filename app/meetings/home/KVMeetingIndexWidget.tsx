import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { KVBackgroundButton } from "../../components/buttons/KVBackgroundButton";
import { loadPicture, Picture } from "../../components/pictures/Picture";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { KVMeetingPBModel } from "../KVMeetingPBModel";
import { KVMeetingUtil } from "../KVMeetingUtil";
import { MeetingIndexExtension } from "../list/MeetingIndexExtension";
import { MeetingRefreshList } from "../list/MeetingRefreshList";
import { MeetingRows } from "../list/MeetingRows";
import { NoMeetings } from "../list/NoMeetings";
import { useMeetingItems } from "../list/useMeetingItems";
import { type HomeAction, homeActions } from "./homeActions";
import styles from "./KVMeetingIndexWidget.module.css";
import { KVMeetingStableHeaderWidget } from "./KVMeetingStableHeaderWidget";
import { MeetingSwitch } from "./MeetingSwitch";

/** Pixels of the header still visible when the large buttons have scrolled away. */
const leftOfHeader = 29;

/** The first of the home tabs. */
export const KVMeetingIndexWidget = observer(function KVMeetingIndexWidget() {
  const [isOverHeader, setOverHeader] = useState(false);
  const scroller = useRef<HTMLElement>(null);
  const header = useRef<HTMLElement>(null);
  useEffect(reportHome, []);
  useEffect(() => {
    // The small header may first be drawn when there is no network any more.
    for (const { smallPicture } of homeActions) loadPicture(smallPicture);
  }, []);
  const { listSCHMeeting, listCycleMeeting } = KVMeetingPBModel;
  const isLatest = KVMeetingUtil.currentListType === "latest";
  const list = isLatest ? listSCHMeeting : listCycleMeeting;
  const { formarttedMeetingList, cycleMeetings } = MeetingIndexExtension;
  const items = useMeetingItems(list.meetings, isLatest ? formarttedMeetingList : cycleMeetings);
  const count = listSCHMeeting.meetings.length + listCycleMeeting.meetings.length;
  return (
    <div className={count > 0 ? `${styles.home} ${styles.filled}` : styles.home}>
      <MeetingRefreshList
        list={list}
        entries={count}
        refresh={(options) => KVMeetingUtil.refreshMeeting(options)}
        scroller={scroller}
        onScroll={(offset) => setOverHeader(offset > (header.current?.offsetHeight ?? 0) - leftOfHeader)}
      >
        <header ref={header} className={styles.header}>
          {/* While the small header repeats them, these are above the window. */}
          <h1 inert={isOverHeader}>{getLocale("sign_tab_meeting")}</h1>
          <div className={styles.actions} inert={isOverHeader}>
            {homeActions.map((action) => (
              <ActionButton key={action.title} {...action} />
            ))}
          </div>
          {(!isLatest || items.length > 0) && (
            <MeetingSwitch scrollToTop={() => scroller.current?.scrollTo({ top: 0 })} />
          )}
        </header>
        {items.length > 0 ? (
          <MeetingRows label={getLocale("Sign_meeting_arrangement")} items={items} place="home" />
        ) : (
          <NoMeetings list={list} isAtTop={!isLatest} />
        )}
      </MeetingRefreshList>
      {isOverHeader && <KVMeetingStableHeaderWidget />}
    </div>
  );
});

/** In development, effects run twice. The delay keeps the first run from sending reports. */
function reportHome(): () => void {
  let isReported = false;
  const timers = [
    setTimeout(() => {
      isReported = true;
      KVMeetingReport.reportHomeShow();
    }),
    setTimeout(() => KVMeetingReport.reportNewMeetingPageShown(), 2000),
  ];
  return () => {
    timers.forEach(clearTimeout);
    if (isReported) KVMeetingReport.reportHomeShow();
  };
}

const ActionButton = observer(function ActionButton({ title, english, picture, onTap }: HomeAction) {
  return (
    <KVBackgroundButton
      className={styles.action}
      borderRadius={5}
      normalBgColor="var(--mainBgLowColor)"
      highlightBgColor="var(--mainBgHighlightColor)"
      onTap={() => onTap(false)}
    >
      <strong>{getLocale(title)}</strong>
      {KVLocale.of().isZh && <span>{english}</span>}
      <Picture name={picture} size={40} />
    </KVBackgroundButton>
  );
});
