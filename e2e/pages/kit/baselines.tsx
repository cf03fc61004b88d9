/*
 * Renders one view at a time from a fixed table, so that a kit component and its bare counterpart
 * can be measured on equal terms. It starts with nothing drawn; calling `window.show` with a key
 * of the table sets the state, and the next render swaps the view. Both lists share the rows, the
 * drawing function and the opening position.
 */
import { type ReactNode, useState } from "react";
import { Virtuoso } from "react-virtuoso";
import { KVTextField } from "../../../app/components/fields/KVTextField";
import { LongList } from "../../../app/components/lists/long/LongList";
import { type Row, row } from "./longList";

const rows = Array.from({ length: 5000 }, (_, id) => row(id));
/**
 * Far from both the top and the end: 4900 rows lie above this one and 99 below it.
 */
const startAt = 4900;
const draw = ({ id, height }: Row) => <p style={{ height }}>Row {id}</p>;

function GrowingField() {
  const [text, setText] = useState("");
  return <KVTextField value={text} onChanged={setText} label="Field" textAlign="left" grows={{ from: 30, to: 80 }} />;
}

function PlainField() {
  const [text, setText] = useState("");
  return <KVTextField value={text} onChanged={setText} label="Field" />;
}

const views = {
  nothing: null,
  longList: <LongList rows={rows} keyOf={({ id }) => String(id)} startAt={startAt} draw={draw} />,
  bareList: (
    <Virtuoso
      style={{ height: "100%" }}
      data={rows}
      computeItemKey={(_, { id }) => id}
      initialTopMostItemIndex={startAt}
      itemContent={(_, row) => draw(row)}
    />
  ),
  plainField: <PlainField />,
  growingField: <GrowingField />,
  bareField: <textarea aria-label="Field" />,
} satisfies Record<string, ReactNode>;

declare global {
  interface Window {
    show: (view: keyof typeof views) => void;
  }
}

/** Parts of the kit and the bare versions that they are measured against, one at a time. */
export function Baselines() {
  const [view, show] = useState<keyof typeof views>("nothing");
  // The setter keeps its identity between renders, so a reference taken once stays usable.
  window.show = show;
  return views[view];
}
