import type { HTMLAttributes, KeyboardEvent } from "react";
import { isIOS } from "../../platform/device/platformKind";
import { isTouchDevice } from "../../platform/frame/fullScreen";
import { isComposing } from "../../platform/isComposing";

export type ActionKey = HTMLAttributes<HTMLElement>["enterKeyHint"];

interface EnterOptions {
  /** What the keyboard's action key says. */
  inputAction?: ActionKey;
  /** The field has several lines. */
  breaksLines?: boolean;
  onSubmit?: ((text: string) => void) | undefined;
}

/**
 * Handles Enter. In a field of several lines, it submits on iPhones and with a mouse, and Shift+Enter breaks the line.
 * Other phones' keyboards have no second key for that, so there Enter always breaks the line.
 */
export function pressEnter(
  event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>,
  { inputAction, breaksLines = false, onSubmit }: EnterOptions,
): void {
  const { key, shiftKey, nativeEvent, currentTarget: field } = event;
  if (key !== "Enter" || isComposing(nativeEvent)) return;
  if (breaksLines && (!onSubmit || shiftKey || (isTouchDevice() && !isIOS()))) return;
  // If this closes a dialog, the same key press would also tap the button that gets the focus.
  if (onSubmit) event.preventDefault();
  // Otherwise a phone's keyboard would stay open and cover the results or the form.
  if (isTouchDevice() && (inputAction === "search" || inputAction === "done")) field.blur();
  onSubmit?.(field.value);
}
