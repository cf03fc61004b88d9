import { useContext, useEffect, useState } from "react";
import styles from "./LongList.module.css";
import type { LongListProps } from "./LongListProps";
import { LongListRows } from "./LongListRows";
import { ScrollerContext } from "./ScrollerContext";

/**
 * A list of any length that draws only the rows in sight. It scrolls with the refreshable list or the page around it,
 * or by itself. Visible rows keep their place while rows above are added or removed.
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
    // biome-ignore lint/a11y/noNoninteractiveTabindex: users without a pointer scroll it by keys
    <div ref={setOwn} className={`${styles.scroller} ${className}`} tabIndex={0}>
      {own && <LongListRows {...list} scroller={own} />}
    </div>
  );
}
