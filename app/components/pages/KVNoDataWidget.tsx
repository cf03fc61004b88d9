import { observer } from "mobx-react-lite";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { Picture } from "../pictures/Picture";
import styles from "./KVNoDataWidget.module.css";

/** Shown for an empty list, or for a feature that this user may not use. */
export const KVNoDataWidget = observer(function KVNoDataWidget({
  text,
  alignImageTop = false,
}: {
  text: TextKey;
  /** Leaves the picture at the top of the view instead of a little above it. */
  alignImageTop?: boolean;
}) {
  return (
    <div className={alignImageTop ? styles.nothing : `${styles.nothing} ${styles.raised}`} role="status">
      <Picture name="meetting/meeting_nodata_bg" />
      <p>{getLocale(text)}</p>
    </div>
  );
});
