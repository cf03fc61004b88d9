import type { ReactNode } from "react";
import styles from "./AppBarButton.module.css";

interface AppBarButtonProps {
  onTap: () => void;
  /** Of its text. */
  color?: string;
  disabled?: boolean;
  children: ReactNode;
}

/** A text button in an app bar, such as "Save". */
export function AppBarButton({ onTap, color = "var(--saveBtnColor)", disabled = false, children }: AppBarButtonProps) {
  return (
    <button type="button" className={styles.button} style={{ color }} disabled={disabled} onClick={onTap}>
      {children}
    </button>
  );
}
