import { type ReactNode, useLayoutEffect, useRef } from "react";
import styles from "./Cover.module.css";
import { Waiting } from "./Waiting";

interface CoverProps {
  isShown: boolean;
  /** What it covers. */
  children: ReactNode;
  className?: string | undefined;
}

/**
 * Takes all touches and keys from its content as long as it is shown, and shows a spinner when that takes longer than
 * people notice. Then the focus is where it was.
 */
export function Cover({ isShown, children, className = "" }: CoverProps) {
  const content = useRef<HTMLDivElement>(null);
  const left = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (isShown) {
      left.current = focused instanceof HTMLElement && content.current?.contains(focused) ? focused : null;
    } else {
      // Whoever has gone elsewhere meanwhile stays there.
      if (focused?.contains(content.current)) left.current?.focus({ preventScroll: true });
      left.current = null;
    }
  }, [isShown]);
  return (
    <div className={`${styles.place} ${className}`}>
      <div ref={content} className={styles.content} inert={isShown}>
        {children}
      </div>
      {isShown && (
        <div role="status" className={styles.cover}>
          <Waiting />
        </div>
      )}
    </div>
  );
}
