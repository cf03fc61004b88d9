import { observer } from "mobx-react-lite";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import { FadingCircle } from "./FadingCircle";
import styles from "./motion.module.css";

/** The spinner on a light background, visible on any page. Pages hide theirs while the one over all pages is shown. */
export const Waiting = observer(function Waiting({ isOverAll = false }: { isOverAll?: boolean }) {
  if (!isOverAll && KVToast.current?.content === "loading") return null;
  // Over all pages, the spinner shows at once: one wait often follows another.
  const className = isOverAll ? styles.waiting : `${styles.waiting} ${styles.late}`;
  return (
    <div role="img" aria-label={getLocale("Loading")} className={className}>
      <FadingCircle />
    </div>
  );
});
