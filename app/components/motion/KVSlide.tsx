import type { CSSProperties, ReactNode } from "react";
import styles from "./motion.module.css";

interface KVSlideProps {
  isShown: boolean;
  /** Where it comes from and goes to, in parts of its own width and height. */
  start: readonly [x: number, y: number];
  /** The animation has ended. */
  onCompletion?: () => void;
  children: ReactNode;
  className?: string;
}

/** Slides its content in from outside its place, and out again. */
export function KVSlide({ isShown, start: [x, y], onCompletion, children, className = "" }: KVSlideProps) {
  return (
    <div
      className={`${styles.slide} ${isShown ? "" : styles.away} ${className}`}
      style={{ "--start": `${x * 100}% ${y * 100}%` } as CSSProperties}
      onTransitionEnd={({ target, currentTarget }) => target === currentTarget && onCompletion?.()}
    >
      {children}
    </div>
  );
}
