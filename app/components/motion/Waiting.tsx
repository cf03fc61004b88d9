import { observer } from "mobx-react-lite";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import { FadingCircle } from "./FadingCircle";
import styles from "./motion.module.css";

/** The spinner on a light ground, so that it is seen on any page. A page shows none while the one over all pages turns. */
export const Waiting = observer(function Waiting({ isOverAll = false }: { isOverAll?: boolean }) {
  if (!isOverAll && KVToast.current?.content === "loading") return null;
  // Over all pages one wait often follows another at once.
  const className = isOverAll ? styles.waiting : `${styles.waiting} ${styles.late}`;
  return (
    <div role="img" aria-label={getLocale("Loading")} className={className}>
      <FadingCircle />
    </div>
  );
});
