import type { CSSProperties, ReactNode } from "react";
import { Picture } from "../pictures/Picture";
import type { PictureName } from "../pictures/pictures";
import styles from "./ItemDetail.module.css";

interface ItemDetailProps {
  title: string;
  /** Stands before the title. */
  picture?: PictureName;
  /** Words at the right. Too long ones are cut. */
  value?: string | undefined;
  /** A field, a switch or an avatar at the right. */
  children?: ReactNode;
  /** Makes the whole row a button. The row must then contain no field or switch. */
  onTap?: (() => void) | undefined;
  /** Rows that can be pressed have one, unless the caller says otherwise. */
  showArrow?: boolean;
  /** Whether it is the chosen one of several rows. */
  isCurrent?: boolean;
  titleColor?: string;
  valueColor?: string;
  /** In pixels, of the value's letters. */
  valueSize?: number;
  /** In pixels. Words that need more lines than one make the row higher. */
  height?: number;
}

/** One row of a form or a list of settings: a title, and what belongs to it at the right. */
export function ItemDetail({
  title,
  picture,
  value,
  children,
  onTap,
  showArrow = onTap !== undefined,
  isCurrent = false,
  titleColor,
  valueColor,
  valueSize,
  height = 55,
}: ItemDetailProps) {
  const look = {
    className: styles.row,
    style: { minHeight: height, "--title": titleColor, "--value": valueColor } as CSSProperties,
  };
  const content = (
    <>
      {picture && <Picture name={picture} size={24} />}
      {/* Fields and switches have names of their own. */}
      <span className={styles.title} aria-hidden={!onTap && value === undefined}>
        {title}
      </span>
      {value && (
        <bdi className={styles.value} style={{ fontSize: valueSize }}>
          {value}
        </bdi>
      )}
      {children}
      {showArrow && <Picture name="base/icon_right_arrow" size={12} className={styles.arrow} />}
    </>
  );
  if (!onTap) return <div {...look}>{content}</div>;
  return (
    <button type="button" {...look} aria-current={isCurrent || undefined} onClick={onTap}>
      {content}
    </button>
  );
}
