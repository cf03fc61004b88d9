import { Picture } from "../../../components/pictures/Picture";
import type { PictureName } from "../../../components/pictures/pictures";
import { RedPoint } from "../RedPoint";
import styles from "./KVRoomBottomBarWidget.module.css";

interface KVBottomBarItemWidgetProps {
  icon: PictureName;
  text: string;
  /** Follows the caption in a colour of its own. */
  subText?: string | number;
  /** How things stand, for whoever points at the button or hears it read aloud. */
  state?: string;
  /** Something that the user has not read lies behind the button. */
  hasUnread?: boolean;
  disabled?: boolean;
  onSelect: () => void;
}

/** A button of the bottom bar: a picture over its caption. */
export function KVBottomBarItemWidget({
  icon,
  text,
  subText,
  state,
  hasUnread = false,
  disabled = false,
  onSelect,
}: KVBottomBarItemWidgetProps) {
  return (
    <button type="button" className={styles.item} title={state} disabled={disabled} onClick={onSelect}>
      <span className={styles.caption}>
        {text}
        {subText !== undefined && <b> {subText}</b>}
      </span>
      <span className={styles.picture}>
        <Picture name={icon} size={30} />
        {hasUnread && <RedPoint />}
      </span>
    </button>
  );
}
