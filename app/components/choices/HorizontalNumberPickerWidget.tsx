import { type KeyboardEvent, useEffect, useState } from "react";
import styles from "./HorizontalNumberPickerWidget.module.css";

interface HorizontalNumberPickerWidgetProps {
  /** Where the knob stands, 0 to 10. */
  startIndex: number;
  /** Hears the number at every release. */
  selectCallBack: (index: number) => void;
  /** What the number is for. */
  label: string;
}

const ticks = Array.from({ length: 11 }, (_, index) => index);

const steps: Record<string, number | undefined> = {
  ArrowLeft: -1,
  ArrowDown: -1,
  PageDown: -5,
  Home: -10,
  ArrowRight: 1,
  ArrowUp: 1,
  PageUp: 5,
  End: 10,
};

/** A ruler from 0 to 10. The knob follows the finger and snaps to the nearest tick when it lifts. */
export function HorizontalNumberPickerWidget({ startIndex, selectCallBack, label }: HorizontalNumberPickerWidgetProps) {
  const [place, setPlace] = useState(startIndex);
  useEffect(() => setPlace(startIndex), [startIndex]);

  const select = (wanted: number) => {
    const index = Math.min(10, Math.max(0, Math.round(wanted)));
    setPlace(index);
    selectCallBack(index);
  };
  const stepByKey = (event: KeyboardEvent) => {
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    select(Math.round(place) + step);
  };
  return (
    <div className={styles.picker}>
      {ticks.map((tick) => (
        <i key={tick} className={tick % 5 === 0 ? styles.big : undefined} />
      ))}
      <input
        type="range"
        aria-label={label}
        aria-valuetext={String(Math.round(place))}
        min={0}
        max={10}
        step="any"
        value={place}
        onChange={(event) => setPlace(event.target.valueAsNumber)}
        onPointerUp={(event) => select(event.currentTarget.valueAsNumber)}
        // The finger was on its way to scroll the page.
        onPointerCancel={() => setPlace(startIndex)}
        onKeyDown={stepByKey}
      />
    </div>
  );
}
