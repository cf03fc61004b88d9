import { observer } from "mobx-react-lite";
import styles from "./CircleShapeInputView.module.css";
import { useTextInput } from "./useTextInput";

interface CircleShapeInputViewProps {
  value: string;
  onChanged: (code: string) => void;
  /** Its name: what code is asked for. */
  label: string;
  pinLength?: number;
  autoFocus?: boolean;
  onSubmit?: (code: string) => void;
}

/** A short code of digits in a row of boxes. An invisible field over the boxes takes the input. */
export const CircleShapeInputView = observer(function CircleShapeInputView({
  value,
  onChanged,
  label,
  pinLength = 6,
  autoFocus = false,
  onSubmit,
}: CircleShapeInputViewProps) {
  const { field, handlers } = useTextInput<HTMLInputElement>({ value, onChanged, maxLength: pinLength, allow: /\d/ });
  const next = Math.min(value.length, pinLength - 1);
  const boxes = Array.from({ length: pinLength }, (_, place) => ({ place, digit: value[place] }));
  return (
    <div className={styles.code}>
      {boxes.map(({ place, digit }) => (
        <span key={place} className={place === next ? `${styles.box} ${styles.next}` : styles.box} aria-hidden>
          {digit}
        </span>
      ))}
      <input
        {...handlers}
        ref={field}
        aria-label={label}
        inputMode="numeric"
        autoComplete="one-time-code"
        // biome-ignore lint/a11y/noAutofocus: the page asks for nothing but the code.
        autoFocus={autoFocus}
        // The caret is invisible, so it always stays at the end.
        onSelect={({ currentTarget: { value, selectionStart, selectionEnd }, currentTarget }) => {
          const isWithin = selectionStart === selectionEnd && selectionStart !== value.length;
          if (isWithin) currentTarget.setSelectionRange(value.length, value.length);
        }}
        onKeyDown={(event) => event.key === "Enter" && onSubmit?.(value)}
      />
    </div>
  );
});
