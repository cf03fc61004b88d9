import { useEffect, useState } from "react";
import styles from "./HorizontalNumberPickerWidget.module.css";
import { Slider } from "./Slider";

interface HorizontalNumberPickerWidgetProps {
  /** Where the knob stands, 0 to 10. */
  startIndex: number;
  /** Gets the number each time the knob is released. */
  selectCallBack: (index: number) => void;
  /** Its name for screen readers. */
  label: string;
}

const ticks = Array.from({ length: 11 }, (_, index) => index);

/** A ruler from 0 to 10. The knob follows the finger and snaps to the nearest tick when it lifts. */
export function HorizontalNumberPickerWidget({ startIndex, selectCallBack, label }: HorizontalNumberPickerWidgetProps) {
  const [place, setPlace] = useState(startIndex);
  useEffect(() => setPlace(startIndex), [startIndex]);

  const select = (wanted: number) => {
    const index = Math.round(wanted);
    setPlace(index);
    selectCallBack(index);
  };
  return (
    <div className={styles.picker}>
      {ticks.map((tick) => (
        <i key={tick} className={tick % 5 === 0 ? styles.big : undefined} />
      ))}
      <Slider
        className={styles.slider}
        value={place}
        min={0}
        max={10}
        onChanged={setPlace}
        onReleased={select}
        label={label}
        valueText={String(Math.round(place))}
      />
    </div>
  );
}
