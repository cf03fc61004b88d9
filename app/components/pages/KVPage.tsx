import type { ReactNode } from "react";
import { KVAppBar, type KVAppBarProps } from "./KVAppBar";
import styles from "./KVPage.module.css";

/** A page under an app bar, whose content scrolls. */
export function KVPage({
  children,
  className = "",
  ...bar
}: KVAppBarProps & { children: ReactNode; className?: string | undefined }) {
  return (
    <div className={styles.page}>
      <KVAppBar {...bar} />
      <main className={`${styles.content} ${className}`}>{children}</main>
    </div>
  );
}
