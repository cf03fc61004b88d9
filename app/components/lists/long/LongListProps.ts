import type { ReactNode, Ref } from "react";

/** What a page may do with its list. */
export interface LongListHandle {
  /** Brings a row to the upper edge, or as near as the list can scroll. */
  scrollToRow(index: number): void;
  scrollToEnd(): void;
}

export interface LongListProps<Row> {
  rows: readonly Row[];
  /** No two rows may have the same. */
  keyOf: (row: Row) => string;
  draw: (row: Row, index: number) => ReactNode;
  ref?: Ref<LongListHandle>;
  /** Its name for screen readers. */
  label?: string | undefined;
  /** The row that stands at the upper edge when the list opens. */
  startAt?: number;
  /** Whoever is at the end stays there when rows come or a keyboard opens. Not for an end where more is loaded. */
  followsEnd?: boolean;
  /**
   * What comes in before the first row stays above what is in sight, as earlier lines of a chat do. Without it, whoever
   * stands at the beginning sees it come.
   */
  growsUpwards?: boolean;
  /** Hears how far the list is scrolled, with all that scrolls with it. */
  onScroll?: ((offset: number) => void) | undefined;
  className?: string | undefined;
}
