import { observer } from "mobx-react-lite";
import styles from "./Room.module.css";
import type { SpokenNews } from "./SpokenNews";

/** Screen readers read each news when it comes, whatever the user is doing. It is not visible. */
export const SpokenNewsView = observer(function SpokenNewsView({ news }: { news: SpokenNews }) {
  return (
    <p aria-live="polite" className={styles.spoken}>
      {/* A new element each time: the same text in the old one would not be read again. */}
      <span key={news.count}>{news.text}</span>
    </p>
  );
});
