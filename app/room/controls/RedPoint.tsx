import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./RedPoint.module.css";

/** Marks a picture's corner when there is something new to read. */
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
