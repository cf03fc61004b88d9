import type { ReactNode } from "react";
import styles from "./RowGroup.module.css";

/** Rows that belong together. A band separates them from the next group. */
export function RowGroup({ children }: { children: ReactNode }) {
  return <div className={styles.group}>{children}</div>;
}
