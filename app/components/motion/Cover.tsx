import type { ReactNode } from "react";
import styles from "./Cover.module.css";
import { useInert } from "./useInert";
import { Waiting } from "./Waiting";

interface CoverProps {
  isShown: boolean;
  /** What it covers. */
  children: ReactNode;
}

/** Keeps all touches and keys from its content, and shows a spinner when that takes longer than people notice. */
export function Cover({ isShown, children }: CoverProps) {
  return (
    <div className={styles.place}>
      <div className={styles.content} {...useInert<HTMLDivElement>(isShown)}>
        {children}
      </div>
      {isShown && (
        <div role="status" className={styles.cover}>
          <Waiting />
        </div>
      )}
    </div>
  );
}
