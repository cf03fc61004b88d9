import { Picture } from "../../../components/pictures/Picture";
import type { PictureName } from "../../../components/pictures/pictures";
import styles from "./KVRoomBottomBarWidget.module.css";

interface KVBottomBarItemWidgetProps {
  icon: PictureName;
  text: string;
  /** Follows the caption in a colour of its own. */
  subText?: string | number;
  /** How things stand, for whoever points at the button or hears it read aloud. */
  state?: string;
  disabled?: boolean;
  onSelect: () => void;
}

/** A button of the bottom bar: a picture over its caption. */
export function KVBottomBarItemWidget({
  icon,
  text,
  subText,
  state,
  disabled = false,
  onSelect,
}: KVBottomBarItemWidgetProps) {
  return (
    <button type="button" className={styles.item} title={state} disabled={disabled} onClick={onSelect}>
      <Picture name={icon} size={30} />
      <span className={styles.caption}>
        {text}
        {subText !== undefined && <b> {subText}</b>}
      </span>
    </button>
  );
}
