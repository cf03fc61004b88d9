import { type ReactNode, useState } from "react";
import { ScrollerContext } from "../lists/long/ScrollerContext";
import { Cover } from "../motion/Cover";
import { KVAppBar, type KVAppBarProps } from "./KVAppBar";
import styles from "./KVPage.module.css";

interface KVPageProps extends KVAppBarProps {
  /** Stays above the content while that scrolls. */
  head?: ReactNode;
  children: ReactNode;
  /** Stays at the lower edge, or on an open keyboard. */
  foot?: ReactNode;
  /** Of the content. */
  className?: string | undefined;
}

/**
 * A page under an app bar, whose content scrolls. A long list in it scrolls with it. While `isWaiting` is true,
 * everything but the back button is blocked: for actions that must not start twice.
 */
export function KVPage({ head, children, foot, className = "", ...bar }: KVPageProps) {
  const [content, setContent] = useState<HTMLElement | null>(null);
  return (
    <div className={styles.page}>
      <div className={styles.column}>
        <KVAppBar {...bar} />
        <Cover isShown={bar.isWaiting ?? false}>
          {head && <div className={styles.head}>{head}</div>}
          <div ref={setContent} className={`${styles.content} ${className}`}>
            <ScrollerContext value={content}>{children}</ScrollerContext>
          </div>
          {foot && <footer className={styles.foot}>{foot}</footer>}
        </Cover>
      </div>
    </div>
  );
}
