import styles from "./KVMeetingListExpendWidget.module.css";

/** The heading of a section, and a line to the end of its row. */
export function KVMeetingListExpendWidget({ title, isFirst }: { title: string; isFirst: boolean }) {
  return <h2 className={isFirst ? `${styles.heading} ${styles.first}` : styles.heading}>{title}</h2>;
}
