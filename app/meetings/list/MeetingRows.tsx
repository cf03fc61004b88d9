import { LongList } from "../../components/lists/long/LongList";
import { KVMeetingListExpendWidget } from "./KVMeetingListExpendWidget";
import { KVMeetingListItemWidget, type MeetingRowPlace } from "./KVMeetingListItemWidget";
import type { MeetingListItem } from "./MeetingIndexExtension";
import styles from "./MeetingRows.module.css";

interface MeetingRowsProps {
  label: string;
  items: readonly MeetingListItem[];
  place: MeetingRowPlace;
}

/** Meetings under their headings. */
export function MeetingRows({ label, items, place }: MeetingRowsProps) {
  return (
    <LongList
      label={label}
      className={styles.rows}
      rows={items}
      keyOf={(item) => ("title" in item ? `above ${item.above}` : item.meeting.meetingId)}
      draw={(item, index) =>
        "title" in item ? (
          <KVMeetingListExpendWidget title={item.title} isFirst={index === 0} />
        ) : (
          <KVMeetingListItemWidget {...item} place={place} />
        )
      }
    />
  );
}
