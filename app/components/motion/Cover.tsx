import type { ReactNode } from "react";
import styles from "./Cover.module.css";
import { useInert } from "./useInert";
import { Waiting } from "./Waiting";

interface CoverProps {
  isShown: boolean;
  /** What it covers. */
  children: ReactNode;
}

/** Blocks touches and keys on its content, and shows a spinner if that takes over 300 ms. */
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
