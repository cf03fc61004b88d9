import type { ReactNode } from "react";
import { ImageOfRotation } from "../motion/ImageOfRotation";
import styles from "./buttons.module.css";
import { type ButtonProps, KVBackgroundButton } from "./KVBackgroundButton";

interface MainButtonProps extends ButtonProps {
  /** What it starts is under way. The button still takes taps, so that it keeps the focus: its owner lets them pass. */
  isBusy?: boolean;
  children: ReactNode;
}

/** The one thing that a page or dialog is there for: white words on the button colour, over the full width. */
export function MainButton({ height = 50, isBusy = false, children, ...props }: MainButtonProps) {
  return (
    <KVBackgroundButton
      {...props}
      width="100%"
      height={height}
      borderRadius={5}
      normalBgColor="var(--maintButtonColor)"
      disableColor="var(--mainButtonLowColor)"
      normalTitleColor="#fff"
      opacity={0.8}
    >
      <span className={styles.words}>
        {isBusy && <ImageOfRotation name="base/loading" size={20} />}
        {children}
      </span>
    </KVBackgroundButton>
  );
}
