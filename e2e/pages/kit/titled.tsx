import { observable, runInAction } from "mobx";
import { useState } from "react";
import { LongList } from "../../../app/components/lists/long/LongList";
import { RefreshController } from "../../../app/components/lists/refresh/RefreshController";
import { VXRefreshList } from "../../../app/components/lists/refresh/VXRefreshList";
import { CollapsingTitle } from "../../../app/components/pages/CollapsingTitle";
import { getLocale } from "../../../app/core/texts/KVLocale";

const facts = new URLSearchParams(location.search);
const rows = Array.from({ length: Number(facts.get("count") ?? 60) }, (_, index) => String(index));

/** What rows are called. Like a store, it is read by the functions that draw the list and its rows. */
const word = observable.box("Row");

declare global {
  interface Window {
    renameRows: (name: string) => void;
  }
}
window.renameRows = (name) => runInAction(() => word.set(name));

/** A title over a refreshable list, or, with `alone` in the address, over a long list that scrolls by itself. */
export function TitledPage() {
  const [controller] = useState(() => new RefreshController());
  const draw = (row: string) => (
    <p style={{ padding: 16, background: "#fff", borderBottom: "1px solid #eee" }}>
      {word.get()} {row}
    </p>
  );
  const list = { rows, draw, keyOf: (row: string) => row };
  return (
    <CollapsingTitle title={getLocale("Sign_tab_record")} fades>
      {(onScroll) =>
        facts.has("alone") ? (
          <LongList {...list} label={`${word.get()}s`} onScroll={onScroll} />
        ) : (
          <VXRefreshList controller={controller} onScroll={onScroll} onRefresh={() => {}}>
            <LongList {...list} />
          </VXRefreshList>
        )
      }
    </CollapsingTitle>
  );
}
