import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./RedPoint.module.css";

/** Stands at the corner of a picture behind which there is something new to read. */
export function RedPoint() {
  return (
    <Picture
      name="livingRoom/icon_livingroom_red_point"
      size={10}
      alt={getLocale("Control_unread")}
      className={styles.point}
    />
  );
}
