import { observer } from "mobx-react-lite";
import { type HTMLAttributes, type KeyboardEvent, type Ref, useImperativeHandle } from "react";
import { ClearButton } from "./ClearButton";
import styles from "./KVTextField.module.css";
import { type TextInputOptions, useTextInput } from "./useTextInput";

export interface KVTextFieldProps extends TextInputOptions {
  /** Its name, where the hint does not say it. */
  label?: string;
  hintText?: string;
  /** For whoever moves the focus there. */
  ref?: Ref<HTMLInputElement | HTMLTextAreaElement>;
  keyboardType?: HTMLAttributes<HTMLElement>["inputMode"];
  /** What the keyboard's action key says. */
  inputAction?: HTMLAttributes<HTMLElement>["enterKeyHint"];
  /** The action key was pressed. */
  onFieldSubmitted?: (text: string) => void;
  /** Empties the text for the clear button. Without it, `onChanged` hears of the empty text. */
  onClear?: () => void;
  textAlign?: "left" | "center" | "right";
  /** For passwords. */
  obscureText?: boolean;
  /** What the browser may fill in. */
  autoComplete?: string;
  autofocus?: boolean;
  /** More than one makes a field of several lines. */
  maxLines?: number;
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
  showClearButton = true,
  needBottomLine = false,
  className = "",
  ...text
}: KVTextFieldProps) {
  const { field, isEmpty, handlers } = useTextInput<HTMLInputElement & HTMLTextAreaElement>(text);
  useImperativeHandle(ref, () => field.current as HTMLInputElement);
  const attributes = {
    ...handlers,
    ref: field,
    "aria-label": label,
    placeholder: hintText,
    inputMode: keyboardType,
    enterKeyHint: inputAction,
    autoComplete,
    autoFocus: autofocus,
    // Phones would begin an address with a capital letter.
    autoCapitalize: keyboardType === "email" ? "none" : undefined,
    style: { textAlign },
  };
  const submitOnEnter = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    onFieldSubmitted?.(event.currentTarget.value);
  };
  return (
    <div className={`${styles.field} ${needBottomLine ? styles.line : ""} ${className}`}>
      {maxLines > 1 ? (
        <textarea {...attributes} rows={maxLines} />
      ) : (
        <input {...attributes} type={obscureText ? "password" : "text"} onKeyDown={submitOnEnter} />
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
    </div>
  );
});
