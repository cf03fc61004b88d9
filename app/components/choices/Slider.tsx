import { observer } from "mobx-react-lite";
import { type CSSProperties, type KeyboardEvent, type PointerEvent, useRef } from "react";
import { frame, toFrame } from "../../platform/frame/frame";
import { placeInFrame } from "../../platform/frame/measureInFrame";
import styles from "./Slider.module.css";

interface SliderProps {
  value: number;
  min: number;
  max: number;
  /** How far a key or a screen reader moves it. A finger may stop anywhere in between. */
  step?: number;
  /** Called at each movement. The knob moves when the owner passes the value back. */
  onChanged: (value: number) => void;
  /** The finger has lifted, or a key has moved the knob. */
  onReleased?: (value: number) => void;
  /** Its name for screen readers. */
  label: string;
  /** The value in words, where the number alone would not do. */
  valueText?: string;
  /** Styles may set `--rail` and `--filledRail`, the colours of the line. */
  className?: string | undefined;
}

const knobSize = 26;

/** In steps. Infinity leads to the ends. */
const keys: Record<string, number | undefined> = {
  ArrowLeft: -1,
  ArrowDown: -1,
  PageDown: -5,
  Home: Number.NEGATIVE_INFINITY,
  ArrowRight: 1,
  ArrowUp: 1,
  PageUp: 5,
  End: Number.POSITIVE_INFINITY,
};

/**
 * Handles fingers itself: the frame may be turned, and the browser's range input only knows the window. The range input
 * draws the knob and handles keys and screen readers.
 */
export const Slider = observer(function Slider(props: SliderProps) {
  const { value, min, max, step = 1, onChanged, onReleased, label, valueText, className = "" } = props;
  const input = useRef<HTMLInputElement>(null);
  /** The value before the current drag; undefined without a drag. */
  const before = useRef<number>(undefined);

  const within = (wanted: number) => Math.min(max, Math.max(min, wanted));
  const follow = ({ clientX, clientY, currentTarget }: PointerEvent) => {
    const { left, width } = placeInFrame(currentTarget);
    const way = (toFrame(clientX, clientY).x - left - knobSize / 2) / (width - knobSize);
    const wanted = within(min + way * (max - min));
    onChanged(wanted);
    return wanted;
  };
  const stepBy = (steps: number) => {
    const wanted = within(value + steps * step);
    onChanged(wanted);
    onReleased?.(wanted);
  };
  const stepByKey = (event: KeyboardEvent) => {
    const steps = keys[event.key];
    if (!steps) return;
    event.preventDefault();
    stepBy(steps);
  };
  return (
    <div
      className={`${styles.slider} ${className}`}
      style={{ "--share": (value - min) / (max - min), touchAction: frame.turned ? "none" : "pan-y" } as CSSProperties}
      data-follows-finger
      onPointerDown={(event) => {
        if (event.button !== 0 || !event.isPrimary) return;
        event.preventDefault();
        event.currentTarget.setPointerCapture(event.pointerId);
        input.current?.focus({ preventScroll: true });
        before.current = value;
        follow(event);
      }}
      onPointerMove={(event) => {
        if (before.current !== undefined && event.isPrimary) follow(event);
      }}
      onPointerUp={(event) => {
        if (before.current === undefined || !event.isPrimary) return;
        before.current = undefined;
        onReleased?.(follow(event));
      }}
      // The browser scrolls the page instead.
      onPointerCancel={() => {
        if (before.current !== undefined) onChanged(before.current);
        before.current = undefined;
      }}
    >
      <input
        ref={input}
        type="range"
        aria-label={label}
        aria-valuetext={valueText}
        min={min}
        max={max}
        step="any"
        value={value}
        // Fingers never reach it, so this is a screen reader.
        onChange={({ target }) => stepBy(Math.sign(target.valueAsNumber - value))}
        onKeyDown={stepByKey}
      />
    </div>
  );
});
