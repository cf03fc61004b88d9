import type { ReactNode } from "react";
import styles from "./motion.module.css";

/** Fades its content in and out. While hidden it keeps its place, takes no touches and is not read aloud. */
export function KVFade({
  isShown,
  children,
  className = "",
}: {
  isShown: boolean;
  children: ReactNode;
  className?: string;
}) {
  return <div className={`${styles.fade} ${isShown ? "" : styles.faded} ${className}`}>{children}</div>;
}
