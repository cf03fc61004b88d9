import type { CSSProperties, ReactNode } from "react";
import { Picture } from "../../components/pictures/Picture";
import type { PictureName } from "../../components/pictures/pictures";
import styles from "./ActionItem.module.css";

/** Rows of items that share the width of their box. */
export function ActionItems({ columns, children }: { columns: number; children: ReactNode }) {
  return (
    <div className={styles.items} style={{ "--columns": columns } as CSSProperties}>
      {children}
    </div>
  );
}

interface ActionItemProps {
  icon: PictureName;
  text: string;
  onSelect: () => void;
  /** Small, and without a tile behind it. */
  isBare?: boolean;
  /** The picture's size in pixels. */
  iconSize?: number;
  /** Not available now. It still reacts to taps, so that the caller can say why. */
  isDimmed?: boolean;
  /** Drawn over the picture, for example a red point. */
  children?: ReactNode;
}

/** An action in a sheet or menu of the room: a picture with its name below. */
export function ActionItem({
  icon,
  text,
  onSelect,
  isBare = false,
  iconSize = isBare ? 30 : 50,
  isDimmed = false,
  children,
}: ActionItemProps) {
  return (
    <div className={styles.cell} style={{ "--letters": widthOf(text) } as CSSProperties}>
      <button type="button" className={styles.item} aria-disabled={isDimmed || undefined} onClick={onSelect}>
        <span className={isBare ? styles.bare : styles.tile}>
          <Picture name={icon} size={iconSize} />
          {children}
        </span>
        {text}
      </button>
    </div>
  );
}

/** The approximate width of a text in em. Chinese characters are about twice as wide as others. */
function widthOf(text: string): number {
  return [...text].reduce((width, letter) => width + (letter > "\u2e7f" ? 1 : 0.55), 0);
}
