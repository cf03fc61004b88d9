import type { ReactNode, Ref } from "react";

/** What a page may do with its list. */
export interface LongListHandle {
  /** Brings a row to the upper edge, or as near as the list can scroll. */
  scrollToRow(index: number): void;
  scrollToEnd(): void;
}

export interface LongListProps<Row> {
  rows: readonly Row[];
  /** Must be unique for each row. */
  keyOf: (row: Row) => string;
  draw: (row: Row, index: number) => ReactNode;
  ref?: Ref<LongListHandle>;
  /** Its name for screen readers. */
  label?: string | undefined;
  /** The row that stands at the upper edge when the list opens. */
  startAt?: number;
  /** At its end, the list stays there when rows are added or a keyboard opens. Not for an end that loads more. */
  followsEnd?: boolean;
  /**
   * Rows that are added at the start stay above the visible ones, as earlier lines of a chat do. Without this, a list
   * at its start shows them at once.
   */
  growsUpwards?: boolean;
  /** Gets the scroll offset, including everything that scrolls with the list. */
  onScroll?: ((offset: number) => void) | undefined;
  className?: string | undefined;
}
