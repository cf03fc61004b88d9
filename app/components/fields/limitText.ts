/** A text with the place of its caret, both in UTF-16 units. */
export interface EditedText {
  text: string;
  caret: number;
}

/** The longest beginning of a text that fits, without half an emoji at its end. */
export function fittingStart(text: string, maxLength: number): string {
  const start = text.slice(0, Math.max(0, maxLength));
  const last = start.charCodeAt(start.length - 1);
  const splitsPair = start.length < text.length && last >= 0xd800 && last < 0xdc00;
  return splitsPair ? start.slice(0, -1) : start;
}

/**
 * Limits the length of an edit by cutting what was typed or pasted, never the earlier text. An earlier text that was
 * full, or is still too long after a deletion, stays unchanged.
 */
export function limitEdit(before: string, { text, caret }: EditedText, maxLength: number): EditedText {
  if (maxLength <= 0 || text.length <= maxLength) return { text, caret };
  const rest = text.slice(caret);
  if (before.length >= maxLength) {
    return { text: before, caret: before.endsWith(rest) ? before.length - rest.length : before.length };
  }
  const kept = fittingStart(text.slice(0, caret), maxLength - rest.length);
  return { text: kept + rest, caret: kept.length };
}

/** The limit for an edit of this text. A text that is too long already can only be shortened. */
export function limitFor(text: string, maxLength: number): number {
  return maxLength > 0 ? Math.max(maxLength, text.length) : 0;
}
