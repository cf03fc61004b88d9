import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from "react";
import { type ContextProp, type ItemProps, type ListProps, Virtuoso, type VirtuosoHandle } from "react-virtuoso";
import { type Anchor, findAnchor } from "./findAnchor";
import { followEnd, isAtEnd, scrollToEnd } from "./followEnd";
import styles from "./LongList.module.css";
import type { LongListProps } from "./LongListProps";
import { settle } from "./settle";
import { useMovement } from "./useMovement";

/** More rows than ever come in above the first. */
const farAbove = 1_000_000_000;

/** The rows of a long list in what scrolls them. */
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
  const box = useRef<HTMLDivElement>(null);
  const virtuoso = useRef<VirtuosoHandle>(null);
  const [isComing, setComing] = useState(rows.length > 0 && (startAt > 0 || followsEnd));

  // The list keeps its place if its first row gets a number that is lower by as many rows as came in above.
  const [drawn, setDrawn] = useState<{ rows: readonly Row[]; first: number; anchor?: Anchor | undefined }>({
    rows,
    first: farAbove,
  });
  if (drawn.rows !== rows) {
    const change = { scroller, before: drawn.rows, after: rows, keyOf, growsUpwards };
    const anchor = box.current ? findAnchor({ list: box.current, ...change }) : undefined;
    setDrawn({ rows, first: drawn.first - (anchor?.newAbove ?? 0), anchor });
  }

  /** Puts a row to a height of the scroller, once the list itself has come to rest. */
  const holdRow = (index: number, wanted: number, onRest?: () => void) => {
    let last: number | undefined;
    let still = 0;
    return settle(
      scroller,
      () => {
        const row = box.current?.querySelector(`[data-index="${index}"]`);
        const top = row && row.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
        still = typeof top === "number" && top === last ? still + 1 : 0;
        last = top ?? undefined;
        if (last === undefined || still === 0) return false;
        if (Math.abs(last - wanted) < 1) return true;
        const before = scroller.scrollTop;
        if (still > 2) scroller.scrollTop += last - wanted;
        return still > 2 && scroller.scrollTop === before;
      },
      onRest,
    );
  };
  const isMoving = useMovement(scroller);
  // That reckoning takes new rows for as high as others, until they are drawn.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useLayoutEffect(() => {
    const { anchor } = drawn;
    if (!anchor?.newAbove || isMoving() || (followsEnd && isAtEnd(scroller))) return;
    return holdRow(anchor.index, anchor.top);
  }, [drawn]);
  useImperativeHandle(ref, () => ({
    scrollToRow(index) {
      virtuoso.current?.scrollToIndex({ index, align: "start" });
      holdRow(index, 0);
    },
    scrollToEnd: () => void scrollToEnd(scroller),
  }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: it opens once
  useLayoutEffect(() => {
    if (isComing) return holdRow(Math.min(startAt, rows.length - 1), 0, () => setComing(false));
  }, []);
  useEffect(() => {
    if (followsEnd && !isComing && box.current) return followEnd(scroller, box.current);
  }, [followsEnd, isComing, scroller]);

  return (
    <div ref={box} className={`${isComing ? styles.coming : ""} ${className}`}>
      <Virtuoso
        ref={virtuoso}
        customScrollParent={scroller}
        data={drawn.rows}
        context={{ label, count: rows.length }}
        components={parts}
        firstItemIndex={drawn.first}
        initialTopMostItemIndex={startAt}
        computeItemKey={(_, row) => keyOf(row)}
        itemContent={(index, row) => draw(row, index - drawn.first)}
        increaseViewportBy={300}
      />
    </div>
  );
}

interface ListFacts {
  label: string | undefined;
  count: number;
}

// Not <ul>: Safari tells of no list where the bullets are gone.
const parts = {
  List: ({ context, ...list }: ListProps & ContextProp<ListFacts>) => (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <div {...list} role="list" aria-label={context.label} />
  ),
  Item: ({ context, item: _, ...row }: ItemProps<unknown> & ContextProp<ListFacts>) => (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <div {...row} role="listitem" aria-setsize={context.count} aria-posinset={row["data-index"] + 1} />
  ),
};
