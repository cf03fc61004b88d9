import type { ReactNode } from "react";
import { type ButtonProps, KVBackgroundButton } from "./KVBackgroundButton";

/** The one thing that a page or dialog is there for: white words on the button colour, over the full width. */
export function MainButton({ height = 50, ...props }: ButtonProps & { children: ReactNode }) {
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
    />
  );
}
