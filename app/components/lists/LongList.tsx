import { type ReactNode, useContext } from "react";
import { Virtuoso } from "react-virtuoso";
import { ScrollerContext } from "./ScrollerContext";

interface LongListProps<Row> {
  rows: readonly Row[];
  keyOf: (row: Row) => string;
  draw: (row: Row, index: number) => ReactNode;
  className?: string;
}

/** Any number of rows, of which only those in sight are drawn. It scrolls with the refreshable list around it, or alone. */
export function LongList<Row>({ rows, keyOf, draw, className = "" }: LongListProps<Row>) {
  const scroller = useContext(ScrollerContext);
  return (
    <Virtuoso
      className={className}
      {...(scroller ? { customScrollParent: scroller } : { style: { height: "100%" } })}
      data={rows}
      computeItemKey={(_, row) => keyOf(row)}
      itemContent={(index, row) => draw(row, index)}
      increaseViewportBy={300}
    />
  );
}
