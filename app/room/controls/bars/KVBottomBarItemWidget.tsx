import { useLayoutEffect, useRef } from "react";
import { Picture } from "../../../components/pictures/Picture";
import type { PictureName } from "../../../components/pictures/pictures";
import type { TextKey } from "../../../core/texts/KVLocaleEn";
import { RedPoint } from "../RedPoint";
import styles from "./KVRoomBottomBarWidget.module.css";

interface KVBottomBarItemWidgetProps {
  icon: PictureName;
  text: string;
  /** Shown after the caption, in another colour. */
  subText?: string | number;
  /** The current state, for the tooltip and screen readers. */
  state?: string;
  /** What is new behind the button; marked by a red point. */
  news?: TextKey | undefined;
  disabled?: boolean;
  onSelect: () => void;
}

/** A button of the bottom bar: a picture over its caption. */
export function KVBottomBarItemWidget({
  icon,
  text,
  subText,
  state,
  news,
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
        {news && <RedPoint news={news} />}
      </span>
    </button>
  );
}

/** In pixels. */
const smallestGap = 4;

/** Shrinks a caption to fit its button: the phone's settings may enlarge the letters. */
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
