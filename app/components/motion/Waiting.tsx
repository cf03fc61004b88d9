import { getLocale } from "../../core/texts/KVLocale";
import { FadingCircle } from "./FadingCircle";
import styles from "./motion.module.css";

/** The spinner on a light ground, so that it is seen on any page. */
export function Waiting() {
  return (
    <div role="img" aria-label={getLocale("Loading")} className={styles.waiting}>
      <FadingCircle />
    </div>
  );
}
