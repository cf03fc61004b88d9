import { observer } from "mobx-react-lite";
import {
  type CSSProperties,
  type HTMLAttributes,
  type KeyboardEvent,
  type Ref,
  useId,
  useImperativeHandle,
} from "react";
import { ClearButton } from "./ClearButton";
import styles from "./KVTextField.module.css";
import { type ActionKey, pressEnter } from "./pressEnter";
import { type TextInputOptions, useTextInput } from "./useTextInput";

export interface KVTextFieldProps extends TextInputOptions {
  /** Its name. By default, the hint. */
  label?: string;
  hintText?: string;
  /** For callers that move the focus to the field. */
  ref?: Ref<HTMLInputElement | HTMLTextAreaElement>;
  keyboardType?: HTMLAttributes<HTMLElement>["inputMode"];
  /** What the keyboard's action key says. */
  inputAction?: ActionKey;
  /** The action key was pressed. `pressEnter` says when Enter does that in a field of several lines. */
  onFieldSubmitted?: (text: string) => void;
  /** Empties the text for the clear button. Without it, `onChanged` gets an empty text. */
  onClear?: () => void;
  textAlign?: "left" | "center" | "right";
  /** For passwords. */
  obscureText?: boolean;
  /** What the browser may fill in. */
  autoComplete?: string;
  autofocus?: boolean;
  /** More than one makes a field of several lines. */
  maxLines?: number;
  /** Makes a field of several lines that is as high as its text, between these heights, and then scrolls. */
  grows?: { from: number; to: number };
  /** Shows how much of `maxLength` is used: under the field, or in the lower corner of one with several lines. */
  counter?: "below" | "corner";
  showClearButton?: boolean;
  /** A line underneath, which shows the focus. */
  needBottomLine?: boolean;
  className?: string | undefined;
}

/** The text field of the app's forms. */
export const KVTextField = observer(function KVTextField({
  label,
  hintText,
  ref,
  keyboardType,
  inputAction,
  onFieldSubmitted,
  onClear,
  textAlign = "right",
  obscureText = false,
  autoComplete = "off",
  autofocus = false,
  maxLines = 1,
  grows,
  counter,
  showClearButton = true,
  needBottomLine = false,
  className = "",
  ...text
}: KVTextFieldProps) {
  const { field, isEmpty, handlers } = useTextInput<HTMLInputElement & HTMLTextAreaElement>(text);
  useImperativeHandle(ref, () => field.current as HTMLInputElement);
  const count = useId();
  const breaksLines = maxLines > 1 || grows !== undefined;
  const attributes = {
    ...handlers,
    ref: field,
    "aria-label": label ?? hintText,
    placeholder: hintText,
    inputMode: keyboardType,
    enterKeyHint: inputAction,
    autoComplete,
    autoFocus: autofocus,
    // Phones would begin an address with a capital letter.
    autoCapitalize: keyboardType === "email" ? "none" : undefined,
    "aria-describedby": counter && count,
    style: { textAlign },
    onKeyDown: (event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      pressEnter(event, { inputAction, breaksLines, onSubmit: onFieldSubmitted }),
  };
  const counterView = counter && (
    <p id={count} className={styles[counter]}>
      <b>{text.value.length}</b>/{text.maxLength}
    </p>
  );
  const box = (
    <div className={`${styles.field} ${needBottomLine ? styles.line : ""} ${className}`}>
      {grows ? (
        <div
          className={styles.growing}
          // A hidden copy of the text gives the box its height.
          data-text={text.value}
          style={{ "--lowest": `${grows.from}px`, "--highest": `${grows.to}px` } as CSSProperties}
        >
          <textarea {...attributes} rows={1} />
        </div>
      ) : breaksLines ? (
        <textarea {...attributes} rows={maxLines} />
      ) : (
        <input {...attributes} type={obscureText ? "password" : "text"} />
      )}
      {showClearButton && !isEmpty && (
        <div className={styles.clear}>
          <ClearButton
            onTap={() => {
              if (onClear) onClear();
              else text.onChanged?.("");
              field.current?.focus();
            }}
          />
        </div>
      )}
      {counter === "corner" && counterView}
    </div>
  );
  return counter === "below" ? (
    <>
      {box}
      {counterView}
    </>
  ) : (
    box
  );
});
