import { useRef, useState } from "react";
import { LongList } from "../../../app/components/lists/long/LongList";
import type { LongListHandle } from "../../../app/components/lists/long/LongListProps";

export interface Row {
  id: number;
  height: number;
}

/** Rows differ in height, which the list cannot know before it draws them. */
export const row = (id: number): Row => ({ id, height: 40 + ((id * 37) % 5) * 17 });

const facts = new URLSearchParams(location.search);

declare global {
  interface Window {
    /** Lets tests, and developers in the console, control the list. */
    listOnTrial: {
      readonly list: LongListHandle | null;
      change: (change: (rows: Row[]) => Row[]) => void;
      row: typeof row;
    };
  }
}

/**
 * A long list alone. In the address, `count` is the number of its rows, and `start` the row at which it opens; it also
 * says what the list follows.
 */
export function LongListPage() {
  const [rows, change] = useState(() => Array.from({ length: Number(facts.get("count") ?? 5000) }, (_, id) => row(id)));
  const list = useRef<LongListHandle>(null);
  window.listOnTrial = {
    get list() {
      return list.current;
    },
    change,
    row,
  };
  return (
    <LongList
      ref={list}
      label="Rows"
      rows={rows}
      startAt={Number(facts.get("start") ?? 0)}
      followsEnd={facts.has("followsEnd")}
      growsUpwards={facts.has("growsUpwards")}
      keyOf={({ id }) => String(id)}
      draw={({ id, height }) => (
        <p style={{ height, padding: 8, background: "#fff", borderBottom: "1px solid #eee" }}>Row {id}</p>
      )}
    />
  );
}
