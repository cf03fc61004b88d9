import { observer } from "mobx-react-lite";
import { Waiting } from "../../components/motion/Waiting";
import { KVNoDataWidget } from "../../components/pages/KVNoDataWidget";
import type { MeetingList } from "../MeetingList";
import styles from "./NoMeetings.module.css";

/** Shown in place of an empty list. Says whether there are no meetings or loading failed. */
export const NoMeetings = observer(function NoMeetings({
  list,
  isAtTop = false,
}: {
  list: MeetingList;
  isAtTop?: boolean;
}) {
  if (list.state !== "unknown") {
    return (
      <KVNoDataWidget text={list.state === "known" ? "Sign_no_meeting" : "Refresh_fail"} alignImageTop={isAtTop} />
    );
  }
  return (
    <div className={styles.waiting}>
      <Waiting />
    </div>
  );
});
