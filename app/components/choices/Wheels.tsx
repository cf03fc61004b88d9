import { observer } from "mobx-react-lite";
import {
  type CSSProperties,
  type KeyboardEvent,
  memo,
  startTransition,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { usePushedPage } from "../../core/navigation/PageStackView";
import styles from "./Wheels.module.css";

export interface Wheel {
  /** Its name for screen readers. */
  label: string;
  rows: readonly string[];
  /** The row that it begins with. */
  start: number;
  /** Its width relative to the others. */
  share?: number;
  /** Text behind the rows, such as their unit. */
  behind?: string;
}

interface WheelsProps {
  wheels: readonly Wheel[];
  /** Gets the marked row of each wheel at every change, also while a wheel still turns. */
  onChanged: (chosen: readonly number[]) => void;
}

/** Wheels side by side, which snap to their rows. When their sheet closes, they stop where they are. */
export function Wheels({ wheels, onChanged }: WheelsProps) {
  const chosen = useRef(wheels.map(({ start }) => start));
  const box = useRef<HTMLDivElement>(null);
  const [rowHeight, setRowHeight] = useState(lowestRow);
  // Phones may draw letters larger than the styles say.
  useLayoutEffect(() => {
    const row = box.current?.querySelector<HTMLElement>("[role=option]");
    if (row) setRowHeight(row.offsetHeight);
  }, []);
  return (
    <div ref={box} className={styles.wheels} style={{ "--row": `${rowHeight}px` } as CSSProperties}>
      {wheels.map((wheel, place) => (
        <WheelView
          key={wheel.label}
          wheel={wheel}
          rowHeight={rowHeight}
          onChosen={(row) => {
            chosen.current = chosen.current.with(place, row);
            onChanged(chosen.current);
          }}
        />
      ))}
    </div>
  );
}

/** In pixels. */
const lowestRow = 32;

/** How many rows above and below the middle one are drawn at first. The others follow while the sheet slides in. */
const drawnAtOnce = 5;

const keys: Record<string, number | undefined> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -5,
  PageDown: 5,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
};

interface WheelViewProps {
  wheel: Wheel;
  rowHeight: number;
  onChosen: (row: number) => void;
}

const WheelView = observer(function WheelView({ wheel, rowHeight, onChosen }: WheelViewProps) {
  const { label, rows, start, share = 1, behind } = wheel;
  const page = usePushedPage();
  const { isOpen } = page;
  const [drawn, draw] = useState(start);
  const chosen = useRef(start);
  const box = useRef<HTMLDivElement>(null);
  /** The row to which the wheel turns after a tap or a key. It is chosen at once; the rows on the way are not. */
  const aim = useRef<number>(undefined);
  const name = useId();
  const isWhole = useAfterFrame();
  const above = isWhole ? 0 : Math.max(0, start - drawnAtOnce);
  const below = isWhole ? 0 : Math.max(0, rows.length - start - 1 - drawnAtOnce);

  const choose = (row: number) => {
    if (row === chosen.current || !page.isOpen) return;
    chosen.current = row;
    draw(row);
    onChosen(row);
  };
  const follow = (top: number) => {
    if (aim.current === undefined) choose(Math.min(rows.length - 1, Math.max(0, Math.round(top / rowHeight))));
    else if (Math.abs(top - aim.current * rowHeight) < 1) aim.current = undefined;
  };
  const turnTo = (wanted: number) => {
    const row = Math.min(rows.length - 1, Math.max(0, wanted));
    if (row === chosen.current) return;
    aim.current = row;
    box.current?.scrollTo({ top: row * rowHeight });
    choose(row);
  };
  const turnByKey = (event: KeyboardEvent) => {
    const step = keys[event.key];
    if (!step) return;
    event.preventDefault();
    turnTo(chosen.current + step);
  };
  useTurningByMouse(box, (step) => turnTo(chosen.current + step));

  // biome-ignore lint/correctness/useExhaustiveDependencies: Safari keeps the number of the drawn row, not its place, when rows join above it.
  useLayoutEffect(() => {
    box.current?.scrollTo({ top: chosen.current * rowHeight, behavior: "instant" });
  }, [rowHeight, isWhole]);

  return (
    <div className={styles.wheel} style={{ flexGrow: share }}>
      <div
        ref={box}
        role="listbox"
        aria-label={label}
        aria-activedescendant={`${name}${drawn}`}
        tabIndex={0}
        className={isOpen ? styles.rows : `${styles.rows} ${styles.still}`}
        style={
          {
            "--place": `${drawn * rowHeight}px`,
            "--above": `${above * rowHeight}px`,
            "--below": `${below * rowHeight}px`,
          } as CSSProperties
        }
        onScroll={({ currentTarget }) => follow(currentTarget.scrollTop)}
        // A finger stops the wheel.
        onPointerDown={() => {
          aim.current = undefined;
        }}
        onClick={({ target }) => {
          const row = [...(box.current?.children ?? [])].indexOf(target as Element);
          if (row >= 0) turnTo(above + row);
        }}
        onKeyDown={turnByKey}
      >
        {rows.slice(above, rows.length - below).map((words, place) => (
          <Row key={words} id={`${name}${above + place}`} words={words} isChosen={above + place === drawn} />
        ))}
      </div>
      {behind && <span className={styles.behind}>{behind}</span>}
    </div>
  );
});

const Row = memo(function Row({ id, words, isChosen }: { id: string; words: string; isChosen: boolean }) {
  return (
    <div id={id} role="option" aria-selected={isChosen} tabIndex={-1} className={styles.row}>
      {words}
    </div>
  );
});

/** False in the view's first frame, so that less urgent parts do not delay it. */
function useAfterFrame(): boolean {
  const [isAfter, setAfter] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setAfter(true)));
    return () => cancelAnimationFrame(frame);
  }, []);
  return isAfter;
}

/** One notch of the mouse wheel turns one row. By default, it would skip three. */
function useTurningByMouse(box: React.RefObject<HTMLElement | null>, turnBy: (step: number) => void): void {
  const turn = useRef(turnBy);
  turn.current = turnBy;
  useEffect(() => {
    let way = 0;
    const onWheel = (event: WheelEvent) => {
      event.preventDefault();
      const pixels = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? event.deltaY : event.deltaY * lowestRow;
      way += Math.min(lowestRow, Math.max(-lowestRow, pixels));
      const step = Math.trunc(way / lowestRow);
      way -= step * lowestRow;
      if (step) turn.current(step);
    };
    const { current: wheel } = box;
    wheel?.addEventListener("wheel", onWheel, { passive: false });
    return () => wheel?.removeEventListener("wheel", onWheel);
  }, [box]);
}
