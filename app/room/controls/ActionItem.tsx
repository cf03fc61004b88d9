import type { CSSProperties, ReactNode } from "react";
import { Picture } from "../../components/pictures/Picture";
import type { PictureName } from "../../components/pictures/pictures";
import styles from "./ActionItem.module.css";

/** Rows of items, which share the width of the box that they stand in. */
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
  /** In pixels, of the picture. */
  iconSize?: number;
  /** What it does is not possible now. It still takes the tap, so that the caller can say why. */
  isDimmed?: boolean;
  /** Lies over the picture, as a red point. */
  children?: ReactNode;
}

/** One of the things that can be done in a sheet or menu of the room: a picture over its name. */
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

/** About how wide a text is, in the size of its letters: Chinese ones are about twice as wide as others. */
function widthOf(text: string): number {
  return [...text].reduce((width, letter) => width + (letter > "\u2e7f" ? 1 : 0.55), 0);
}
