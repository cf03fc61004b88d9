import type { ReactNode } from "react";
import { ImageOfRotation } from "../motion/ImageOfRotation";
import styles from "./buttons.module.css";
import { type ButtonProps, KVBackgroundButton } from "./KVBackgroundButton";

interface MainButtonProps extends ButtonProps {
  /** Its action is running. The button stays enabled to keep the focus, so its owner must ignore further taps. */
  isBusy?: boolean;
  children: ReactNode;
}

/** The main action of a page or dialog: white text on the button colour, over the full width. */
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
