import type { ReactNode } from "react";
import styles from "./RoomBox.module.css";

interface RoomBoxProps {
  title?: string | undefined;
  /** In pixels. By default, and at most, as wide as the frame allows. */
  width?: number | undefined;
  children: ReactNode;
}

/** The dark box of sheets and menus over the open room. */
export function RoomBox({ title, width, children }: RoomBoxProps) {
  return (
    <div className={styles.box} style={{ width }}>
      {title && <h2 dir="auto">{title}</h2>}
      {children}
    </div>
  );
}
