import type { ReactNode } from "react";
import styles from "./ItemDetail.module.css";

/** One line of a form: its title at the left, and the field, value or switch that belongs to it. */
export function ItemDetail({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <span aria-hidden>{title}</span>
      {children}
    </div>
  );
}
