import { Observer } from "mobx-react-lite";
import { useCallback, useEffect, useImperativeHandle, useLayoutEffect, useReducer, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { followEnd, scrollToEnd } from "./followEnd";
import styles from "./LongList.module.css";
import type { LongListProps } from "./LongListProps";
import { RowsInScroller } from "./RowsInScroller";

/** The rows of a long list, within the element that scrolls them. */
export function LongListRows<Row>({
  rows,
  keyOf,
  draw,
  ref,
  label,
  startAt = 0,
  followsEnd = false,
  growsUpwards = false,
  scroller,
  className = "",
}: Omit<LongListProps<Row>, "onScroll"> & { scroller: HTMLElement }) {
  const space = useRef<HTMLDivElement>(null);
  const drawn = useRef<HTMLDivElement>(null);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [view] = useState(() => new RowsInScroller());
  const [taken, setTaken] = useState<readonly Row[]>();
  if (taken !== rows) {
    view.take(rows.map(keyOf));
    if (!taken && startAt > 0) view.hold(Math.min(startAt, rows.length - 1));
    setTaken(rows);
  }
  view.growsUpwards = growsUpwards;

  useLayoutEffect(() => {
    const elements = { scroller, space: space.current as HTMLElement, drawn: drawn.current as HTMLElement };
    return view.follow(elements, () => flushSync(redraw));
  }, [view, scroller]);
  useLayoutEffect(() => {
    if (view.arrange()) redraw();
  });
  useEffect(() => {
    if (followsEnd && space.current) return followEnd(scroller, space.current);
  }, [followsEnd, scroller]);
  useImperativeHandle(ref, () => ({
    scrollToRow(index) {
      view.hold(index);
      if (view.arrange()) flushSync(redraw);
    },
    scrollToEnd: () => void scrollToEnd(scroller),
  }));

  /** When a row with the focus goes, its list gets it. Otherwise users of a keyboard would start again from the top. */
  const keepFocus = useCallback(
    (row: HTMLElement | null) => () => {
      if (row?.contains(document.activeElement)) scroller.focus({ preventScroll: true });
    },
    [scroller],
  );

  const { start, end, keys } = view.places;
  return (
    <div ref={space} className={`${styles.rows} ${className}`}>
      {/* Not <ul>: without bullets, Safari does not announce it as a list. */}
      {/* biome-ignore lint/a11y/useSemanticElements: see above */}
      <div ref={drawn} role="list" aria-label={label}>
        {rows.slice(start, end).map((row, place) => (
          // biome-ignore lint/a11y/useSemanticElements: see above
          <div
            key={keys[start + place]}
            ref={keepFocus}
            role="listitem"
            aria-setsize={rows.length}
            aria-posinset={start + place + 1}
          >
            {/* Follows the stores that `draw` reads. */}
            <Observer>{() => draw(row, start + place)}</Observer>
          </div>
        ))}
      </div>
    </div>
  );
}
