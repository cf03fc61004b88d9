import { useContext, useEffect, useState } from "react";
import styles from "./LongList.module.css";
import type { LongListProps } from "./LongListProps";
import { LongListRows } from "./LongListRows";
import { ScrollerContext } from "./ScrollerContext";

/**
 * Any number of rows, of which only those in sight are drawn. It scrolls with the refreshable list or the page around
 * it, or alone. What is in sight keeps its place while rows come and go above.
 */
export function LongList<Row>({ className = "", onScroll, ...list }: LongListProps<Row>) {
  const around = useContext(ScrollerContext);
  const [own, setOwn] = useState<HTMLElement | null>(null);
  const scroller = around ?? own;
  useEffect(() => {
    if (!scroller || !onScroll) return;
    const tell = () => onScroll(scroller.scrollTop);
    scroller.addEventListener("scroll", tell, { passive: true });
    return () => scroller.removeEventListener("scroll", tell);
  }, [scroller, onScroll]);
  if (around) return <LongListRows {...list} className={className} scroller={around} />;
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: whoever has no pointer scrolls it by keys
    <div ref={setOwn} className={`${styles.scroller} ${className}`} tabIndex={0}>
      {own && <LongListRows {...list} scroller={own} />}
    </div>
  );
}
