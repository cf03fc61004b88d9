import { observer } from "mobx-react-lite";
import { getLocale } from "../../../core/texts/KVLocale";
import type { TextKey } from "../../../core/texts/KVLocaleEn";
import { Picture } from "../../pictures/Picture";
import styles from "./ListEndView.module.css";
import type { ListEnd } from "./RefreshController";

/** The texts at an end of a list. */
export interface ListEndTexts {
  idle: TextKey;
  armed: TextKey;
  running: TextKey;
  finished: TextKey;
  failed: TextKey;
}

interface ListEndViewProps {
  end: ListEnd;
  texts: ListEndTexts;
  /** Starts the action again after a failure. */
  retry?: (() => void) | undefined;
  /** For the lower end of a list, where the arrow points up. */
  isLower?: boolean;
}

/** Shows the state of refreshing or loading: an icon and a short text. */
export const ListEndView = observer(function ListEndView({ end, texts, retry, isLower = false }: ListEndViewProps) {
  const { state, noMore, success } = end;
  const isOver = state === "finished" || (state === "idle" && retry);
  const stage = isOver && !success ? "failed" : state === "pulled" ? "idle" : state;
  const words = (
    <>
      {!noMore && signs[stage]}
      {getLocale(noMore ? "Load_no_more" : texts[stage])}
    </>
  );
  return (
    // Hidden from screen readers while idle.
    <div
      className={isLower ? `${styles.end} ${styles.lower}` : styles.end}
      role="status"
      aria-hidden={stage === "idle" || undefined}
    >
      {stage === "failed" && retry ? (
        <button type="button" className={styles.retry} onClick={retry}>
          {words}
        </button>
      ) : (
        words
      )}
    </div>
  );
});

const signs = {
  idle: <Picture name="base/arrow_down" size={16} className={styles.arrow} />,
  armed: <Picture name="base/arrow_down" size={16} className={`${styles.arrow} ${styles.turned}`} />,
  running: <i className={styles.spinner} />,
  finished: <Picture name="base/icon_check_select" size={18} />,
  failed: <Picture name="base/icon_failed" size={18} />,
};
