import { useLayoutEffect, useRef } from "react";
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
  const caption = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => keepInButton(caption.current as HTMLElement), []);
  return (
    <button type="button" className={styles.item} title={state} disabled={disabled} onClick={onSelect}>
      <span ref={caption} className={styles.caption}>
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

/** In pixels. */
const smallestGap = 4;

/** Shrinks a caption to its button: phones may draw letters larger than the styles say. */
function keepInButton(caption: HTMLElement): () => void {
  const button = caption.parentElement as HTMLElement;
  const resizes = new ResizeObserver(() => {
    const height = button.offsetTop + button.offsetHeight - caption.offsetTop;
    const width = button.offsetWidth - smallestGap;
    caption.style.scale = String(Math.min(1, width / caption.offsetWidth, height / caption.offsetHeight));
  });
  resizes.observe(button);
  resizes.observe(caption);
  return () => resizes.disconnect();
}
