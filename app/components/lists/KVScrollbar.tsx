import { type ReactNode, useRef } from "react";
import styles from "./KVScrollbar.module.css";

/** Milliseconds for which the thumb stays after the last movement. */
const lingering = 600;

/** Scrolls its content, with a thin scrollbar that shows only during movement. */
export function KVScrollbar({ children, className = "" }: { children: ReactNode; className?: string | undefined }) {
  const thumb = useRef<HTMLDivElement>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const follow = ({ scrollTop, scrollHeight, clientHeight }: HTMLElement) => {
    const { current: bar } = thumb;
    if (!bar || scrollHeight <= clientHeight) return;
    const length = Math.max(24, (clientHeight * clientHeight) / scrollHeight);
    const way = scrollTop / (scrollHeight - clientHeight);
    bar.style.height = `${length}px`;
    bar.style.translate = `0 ${way * (clientHeight - length)}px`;
    bar.dataset.moving = "";
    clearTimeout(timer.current);
    timer.current = setTimeout(() => delete bar.dataset.moving, lingering);
  };
  return (
    <div className={`${styles.frame} ${className}`}>
      <div className={styles.content} onScroll={(event) => follow(event.currentTarget)}>
        {children}
      </div>
      <div ref={thumb} className={styles.thumb} />
    </div>
  );
}
