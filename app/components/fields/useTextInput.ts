import { type CompositionEvent, type FormEvent, useLayoutEffect, useReducer, useRef, useState } from "react";
import { type EditedText, limitEdit, limitFor } from "./limitText";

type TextElement = HTMLInputElement | HTMLTextAreaElement;

export interface TextInputOptions {
  value: string;
  /** Called at every change by the user. */
  onChanged?: ((text: string) => void) | undefined;
  /** Gets what was typed, pasted or dropped at once. Answers true if the owner has set the value from it himself. */
  onAdded?: ((text: string) => boolean) | undefined;
  /** In UTF-16 units; 0 for no limit. */
  maxLength?: number | undefined;
  /** An edit went over the limit, or had characters that are not allowed. */
  onOverflow?: (() => void) | undefined;
  /** The allowed characters; all if left out. */
  allow?: RegExp | undefined;
}

/**
 * A text field that shows the owner's value. While an input method composes characters, as for Chinese and on most
 * phone keyboards, the field's text and caret are left alone, and the limits apply when the composition ends. The owner
 * always gets a text within the limits.
 */
export function useTextInput<Element extends TextElement>({
  value,
  onChanged,
  onAdded,
  maxLength = 0,
  onOverflow,
  allow,
}: TextInputOptions) {
  const field = useRef<Element>(null);
  const isComposing = useRef(false);
  /** The text before the current edit. */
  const before = useRef(value);
  // React would write a changed `defaultValue` into an untouched field, and leave the caret at its beginning.
  const [defaultValue] = useState(value);
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  // Browsers put the caret before the text of a field that has the focus from the start.
  useLayoutEffect(() => {
    const input = field.current;
    if (input === document.activeElement) input?.setSelectionRange(defaultValue.length, defaultValue.length);
  }, [defaultValue]);

  // After every render, because the owner may refuse a change by keeping the value.
  useLayoutEffect(() => {
    const input = field.current;
    if (isComposing.current || !input) return;
    before.current = value;
    if (input.value === value) return;
    const isAtEnd = caretOf(input) === input.value.length;
    write(input, { text: value, caret: isAtEnd ? value.length : caretOf(input) });
  });

  const follow = (input: TextElement, added: string | null) => {
    if (added && onAdded?.(added)) {
      redraw();
      return;
    }
    const typed = { text: input.value, caret: caretOf(input) };
    const wanted = allow ? onlyAllowed(typed, allow) : typed;
    const kept = limitEdit(before.current, wanted, limitFor(before.current, maxLength));
    if (!isComposing.current && kept.text !== typed.text) write(input, kept);
    if (kept.text !== value) onChanged?.(kept.text);
    if (!isComposing.current && kept.text !== typed.text) onOverflow?.();
    redraw();
  };

  return {
    field,
    isEmpty: value === "",
    handlers: {
      defaultValue,
      onInput: ({ currentTarget, nativeEvent }: FormEvent<TextElement>) =>
        follow(currentTarget, (nativeEvent as InputEvent).data),
      onCompositionStart: () => {
        isComposing.current = true;
      },
      onCompositionEnd: ({ currentTarget, data }: CompositionEvent<TextElement>) => {
        isComposing.current = false;
        follow(currentTarget, data);
      },
    },
  };
}

function caretOf(input: TextElement): number {
  return input.selectionEnd ?? input.value.length;
}

function write(input: TextElement, { text, caret }: EditedText): void {
  input.value = text;
  // Some browsers scroll to a caret that is set, so only the focused field gets one.
  if (document.activeElement === input) input.setSelectionRange(caret, caret);
}

function onlyAllowed({ text, caret }: EditedText, allow: RegExp): EditedText {
  // Chinese keyboards also have wide digits. One by one: on a long text of accents, `normalize` would take minutes.
  const narrow = (part: string) => [...part].map((character) => character.normalize("NFKC")).join("");
  const filter = (part: string) => [...narrow(part)].filter((character) => allow.test(character)).join("");
  const start = filter(text.slice(0, caret));
  return { text: start + filter(text.slice(caret)), caret: start.length };
}
