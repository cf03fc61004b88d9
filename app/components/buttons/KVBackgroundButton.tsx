import type { CSSProperties, MouseEvent, ReactNode } from "react";
import styles from "./buttons.module.css";
import { leaveFocus } from "./leaveFocus";
import { named } from "./named";

/** What all buttons of the kit take. Colours are CSS colours, sizes are pixels. */
export interface ButtonProps {
  onTap?: ((event: MouseEvent) => void) | undefined;
  /** Its name for screen readers, if it shows no text. */
  label?: string;
  disabled?: boolean;
  width?: number | string;
  height?: number | string;
  className?: string | undefined;
}

interface KVBackgroundButtonProps extends ButtonProps {
  children?: ReactNode;
  /** A tap leaves the focus in the field beside it, so the keyboard stays open. */
  leavesFocus?: boolean;
  normalBgColor?: string;
  highlightBgColor?: string;
  disableColor?: string;
  borderRadius?: number;
  /** Without it the button has no border. */
  normalBorderColor?: string;
  highlightBorderColor?: string;
  borderWidth?: number;
  /** While it is pressed. */
  opacity?: number;
  normalTitleColor?: string;
  highlightTitleColor?: string;
}

/** A box that changes its colours while it is pressed. */
export function KVBackgroundButton({
  onTap,
  label,
  disabled = false,
  width,
  height,
  className = "",
  children,
  leavesFocus = false,
  borderRadius = 4,
  borderWidth = 1,
  ...look
}: KVBackgroundButtonProps) {
  const style = {
    width,
    // The button grows with a text that needs more lines.
    minHeight: height,
    borderRadius,
    borderWidth: look.normalBorderColor ? borderWidth : 0,
    "--normal": look.normalBgColor,
    "--pressed": look.highlightBgColor,
    "--disabled": look.disableColor,
    "--edge": look.normalBorderColor,
    "--pressedEdge": look.highlightBorderColor,
    "--pressedOpacity": look.opacity,
    "--title": look.normalTitleColor,
    "--pressedTitle": look.highlightTitleColor,
  } as CSSProperties;
  return (
    <button
      type="button"
      className={`${styles.background} ${className}`}
      style={style}
      disabled={disabled}
      {...(leavesFocus && leaveFocus)}
      onClick={onTap}
      {...named(label)}
    >
      {children}
    </button>
  );
}
