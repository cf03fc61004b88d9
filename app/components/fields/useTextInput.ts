import { type CompositionEvent, type FormEvent, useLayoutEffect, useReducer, useRef } from "react";
import { type EditedText, limitEdit, limitFor } from "./limitText";

type TextElement = HTMLInputElement | HTMLTextAreaElement;

export interface TextInputOptions {
  value: string;
  /** Hears of every change by the user. */
  onChanged?: ((text: string) => void) | undefined;
  /** Hears what was typed, pasted or dropped in one go. When it answers true, the owner has made his value of it. */
  onAdded?: ((text: string) => boolean) | undefined;
  /** In UTF-16 units; 0 for no limit. */
  maxLength?: number | undefined;
  /** An edit went over the limit. */
  onOverflow?: (() => void) | undefined;
  /** Which characters may stand in the text; all when left out. */
  allow?: RegExp | undefined;
}

/**
 * A text field that the owner's value fills. While an input method composes characters in it, as all Chinese ones and
 * most phone keyboards do, nothing cuts the text, replaces it or moves the caret: the field follows the rules when the
 * composing ends. The owner hears of a text that keeps to them all the time.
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
  /** The text before the edit under way. */
  const before = useRef(value);
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  // After every drawing, because an owner may refuse a change by keeping his value.
  useLayoutEffect(() => {
    const input = field.current;
    if (isComposing.current || !input) return;
    before.current = value;
    if (input.value !== value) write(input, { text: value, caret: caretOf(input) });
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
    if (!isComposing.current && kept.text !== wanted.text) onOverflow?.();
    redraw();
  };

  return {
    field,
    isEmpty: value === "",
    handlers: {
      defaultValue: value,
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
  const filter = (part: string) => [...part].filter((character) => allow.test(character)).join("");
  const start = filter(text.slice(0, caret));
  return { text: start + filter(text.slice(caret)), caret: start.length };
}
