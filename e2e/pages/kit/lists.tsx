/*
 * Two lists that load in steps, for trying out refreshing and loading at the ends. The first grows
 * at its end and reports the outcome of each load to a controller; the second keeps a window of
 * line numbers that widens at either end. Neither stores rows: both derive them from numbers in
 * state.
 */
import { useState } from "react";
import { LongList } from "../../../app/components/lists/long/LongList";
import { KVChatRefreshList } from "../../../app/components/lists/refresh/KVChatRefreshList";
import { RefreshController } from "../../../app/components/lists/refresh/RefreshController";
import { VXRefreshList } from "../../../app/components/lists/refresh/VXRefreshList";

const facts = new URLSearchParams(location.search);
const answerTime = 300;
const wait = () => new Promise((resolve) => setTimeout(resolve, answerTime));

/** A list that loads 40 rows at a time. The first loads fail: `failures` in the address says how many. */
export function Lists() {
  const [count, setCount] = useState(40);
  const [controller] = useState(() => new RefreshController());
  // Without the parameter this is 0 and each load succeeds. With 2, the first two loads fail and
  // add no rows, and the third brings 40.
  const [failures, setFailures] = useState(Number(facts.get("failures") ?? 0));
  const load = async () => {
    await wait();
    if (failures > 0) {
      setFailures(failures - 1);
      controller.finishLoad({ success: false });
      return;
    }
    setCount(count + 40);
    // `count` is still the value from before this load. The loads lead from 40 to 80, 120 and 160,
    // and the one that starts at 120 reports that there is no more.
    controller.finishLoad({ noMore: count >= 120 });
  };
  const refresh = () => {
    setCount(40);
    // The end may have been reported already, so the load state has to start over together with
    // the count.
    controller.resetLoadState();
  };
  return (
    <VXRefreshList controller={controller} onRefresh={refresh} onLoad={load}>
      <LongList
        rows={Array.from({ length: count }, (_, index) => index)}
        keyOf={String}
        draw={(row) => <p style={{ padding: 16, background: "#fff", borderBottom: "1px solid #eee" }}>Row {row}</p>}
      />
    </VXRefreshList>
  );
}

const allLines = 140;

/** A chat of 140 lines, opened at the 100th. Pulling loads ten more at either end. */
export function Chat() {
  const [{ from, to }, setLines] = useState({ from: 80, to: 120 });
  return (
    <KVChatRefreshList
      onRefresh={() => setLines({ from: Math.max(0, from - 10), to })}
      onLoad={() => setLines({ from, to: Math.min(allLines, to + 10) })}
    >
      <LongList
        rows={Array.from({ length: to - from }, (_, index) => from + index)}
        keyOf={String}
        draw={(line) => <p style={{ padding: 12 }}>{`Line ${line}. `.repeat(1 + ((line * 7) % 30))}</p>}
        label="Chat"
        startAt={20}
        followsEnd={to === allLines}
        growsUpwards
      />
    </KVChatRefreshList>
  );
}
