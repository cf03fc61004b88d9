/*
 * Reduces the observed state of a list end to one of five stages, which picks both the sign and
 * the text key. When nothing more is left, one fixed text replaces both.
 */
import { observer } from "mobx-react-lite";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { Picture } from "../pictures/Picture";
import styles from "./ListEndView.module.css";
import type { ListEnd } from "./RefreshController";

/** What an end of a list says. */
export interface ListEndTexts {
  /**
   * Also shown while the end is "pulled", which has no text of its own.
   */
  idle: TextKey;
  armed: TextKey;
  running: TextKey;
  finished: TextKey;
  failed: TextKey;
}

/** Tells how the refreshing or loading of a list goes: a sign and a few words. */
export const ListEndView = observer(function ListEndView({ end, texts }: { end: ListEnd; texts: ListEndTexts }) {
  const { state, noMore } = end;
  // "failed" is no state of the end: "finished" without success becomes "failed", with success it
  // stays "finished".
  const stage = state === "pulled" ? "idle" : state === "finished" && !end.success ? "failed" : state;
  return (
    <div className={styles.end} role="status">
      {!noMore && signs[stage]}
      {getLocale(noMore ? "Load_no_more" : texts[stage])}
    </div>
  );
});

/**
 * Needs an entry for each stage. It may stand below the component because it is read only on
 * rendering.
 */
const signs = {
  idle: <Picture name="base/arrow_down" size={16} className={styles.arrow} />,
  armed: <Picture name="base/arrow_down" size={16} className={`${styles.arrow} ${styles.turned}`} />,
  running: <i className={styles.spinner} />,
  finished: <Picture name="base/icon_check_select" size={18} />,
  failed: <Picture name="base/icon_failed" size={18} />,
};
