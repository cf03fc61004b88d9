import type { ReactNode } from "react";
import { Picture } from "../pictures/Picture";
import styles from "./choices.module.css";

interface KVCheckBoxProps {
  isCheck: boolean;
  /** Gets the new value. The box shows it when the owner passes it back. */
  onChanged?: (isCheck: boolean) => void;
  boxSize?: 14 | 18;
  /** The label beside the box. A tap on it counts, too. */
  children: ReactNode;
  className?: string;
}

export function KVCheckBox({ isCheck, onChanged, boxSize = 14, children, className = "" }: KVCheckBoxProps) {
  return (
    <label className={`${styles.check} ${className}`}>
      <input type="checkbox" checked={isCheck} onChange={(event) => onChanged?.(event.target.checked)} />
      <span className={styles.box} style={{ width: boxSize, height: boxSize }}>
        {isCheck &&
          (boxSize === 14 ? (
            <Picture name="base/kestova_base_check_icon" size={7} />
          ) : (
            <Picture name="base/kestova_base_check_18_icon" size={[10, 8]} />
          ))}
      </span>
      {children}
    </label>
  );
}
