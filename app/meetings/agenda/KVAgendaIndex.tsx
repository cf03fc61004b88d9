import { observer } from "mobx-react-lite";
import { CollapsingTitle } from "../../components/pages/CollapsingTitle";
import { getLocale } from "../../core/texts/KVLocale";
import { KVMeetingPBModel } from "../KVMeetingPBModel";
import { KVMeetingUtil } from "../KVMeetingUtil";
import { MeetingIndexExtension } from "../list/MeetingIndexExtension";
import { MeetingRefreshList } from "../list/MeetingRefreshList";
import { MeetingRows } from "../list/MeetingRows";
import { NoMeetings } from "../list/NoMeetings";
import { useMeetingItems } from "../list/useMeetingItems";
import styles from "./KVAgendaIndex.module.css";

/** The home tab with all of the user's meetings. */
export const KVAgendaIndex = observer(function KVAgendaIndex() {
  const { allMeetings } = KVMeetingPBModel;
  const items = useMeetingItems(allMeetings.meetings, MeetingIndexExtension.formarttedMeetingList);
  const isEmpty = items.length === 0;
  const title = getLocale("Sign_tab_record");
  return (
    <CollapsingTitle title={title} fades={!isEmpty}>
      {(onScroll) => (
        <MeetingRefreshList
          list={allMeetings}
          entries={items.length}
          refresh={(options) => KVMeetingUtil.refreshAgenda(options)}
          onScroll={onScroll}
          className={isEmpty ? undefined : styles.filled}
        >
          {isEmpty ? <NoMeetings list={allMeetings} /> : <MeetingRows label={title} items={items} place="agenda" />}
        </MeetingRefreshList>
      )}
    </CollapsingTitle>
  );
});
