import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import styles from "./RedPoint.module.css";

/** Marks a picture's corner when there is something new. Screen readers say what. */
export function RedPoint({ news = "Control_unread" }: { news?: TextKey }) {
  return (
    <Picture name="livingRoom/icon_livingroom_red_point" size={10} alt={getLocale(news)} className={styles.point} />
  );
}
