import { FadingCircle } from "../../motion/FadingCircle";
import styles from "./KVChatRefreshList.module.css";
import { RefreshList, type RefreshListProps } from "./RefreshList";

const drawSpinner = () => (
  <div className={styles.end}>
    <FadingCircle size={30} color="#999" />
  </div>
);

const look = {
  header: { extent: 30, triggerDistance: 30 },
  footer: { extent: 30, triggerDistance: 30 },
  drawHeader: drawSpinner,
  drawFooter: drawSpinner,
  loadsByItself: false,
  showOutcome: 0,
};

/** The refreshable list of the chat: just a spinner at each end, which ends when its promise does. */
export function KVChatRefreshList(props: RefreshListProps) {
  return <RefreshList {...props} look={look} />;
}
