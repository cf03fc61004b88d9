import type { HTMLAttributes, KeyboardEvent } from "react";
import { isIOS } from "../../platform/device/platformKind";
import { isTouchDevice } from "../../platform/frame/fullScreen";

export type ActionKey = HTMLAttributes<HTMLElement>["enterKeyHint"];

interface EnterOptions {
  /** What the keyboard's action key says. */
  inputAction?: ActionKey;
  /** The field has several lines. */
  breaksLines?: boolean;
  onSubmit?: ((text: string) => void) | undefined;
}

/**
 * Does what Enter means in a field. Where there are several lines, it submits on iPhones and with a mouse, and with Shift
 * it breaks the line; the keyboards of other phones have no second key for that, so there it always does.
 */
export function pressEnter(
  event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>,
  { inputAction, breaksLines = false, onSubmit }: EnterOptions,
): void {
  const { key, shiftKey, nativeEvent, currentTarget: field } = event;
  // The Enter that ends the composing of characters means nothing else. Safari marks it by its code alone.
  if (key !== "Enter" || nativeEvent.isComposing || nativeEvent.keyCode === 229) return;
  if (breaksLines) {
    if (!onSubmit || shiftKey || (isTouchDevice() && !isIOS())) return;
    event.preventDefault();
  }
  // Else a phone's keyboard would stay open over what was searched for or filled in.
  if (isTouchDevice() && (inputAction === "search" || inputAction === "done")) field.blur();
  onSubmit?.(field.value);
}
