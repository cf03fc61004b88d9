import type { ReactNode } from "react";
import styles from "./PressableRow.module.css";

interface PressableRowProps {
  onTap: () => void;
  /** The one in use. */
  isCurrent?: boolean;
  children: ReactNode;
}

/** One line of a list, which can be pressed over its whole width. */
export function PressableRow({ onTap, isCurrent = false, children }: PressableRowProps) {
  return (
    <button type="button" className={styles.row} aria-current={isCurrent || undefined} onClick={onTap}>
      {children}
    </button>
  );
}
