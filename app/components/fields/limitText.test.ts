import { expect, test } from "vitest";
import { fittingStart, limitEdit, limitFor } from "./limitText";

test.each([
  ["fits", "12345678", 9, "12345678"],
  ["is cut", "1234567890", 9, "123456789"],
  ["keeps an emoji whole", "12345678😀", 10, "12345678😀"],
  ["drops an emoji that does not fit", "12345678😀", 9, "12345678"],
  ["has room for nothing", "😀", 1, ""],
])("the start of a text %s", (_, text, maxLength, start) => {
  expect(fittingStart(text, maxLength)).toBe(start);
});

/** The caret is drawn as "|". */
function edit(before: string, after: string, maxLength: number): string {
  const caret = after.indexOf("|");
  const kept = limitEdit(before, { text: after.replace("|", ""), caret }, maxLength);
  return `${kept.text.slice(0, kept.caret)}|${kept.text.slice(kept.caret)}`;
}

test.each([
  ["an edit within the limit", "abcd", "abcXd|", 5, "abcXd|"],
  ["one more at the end of a full text", "abcde", "abcdeX|", 5, "abcde|"],
  ["one more in the middle of a full text", "abcde", "abX|cde", 5, "ab|cde"],
  ["a paste that overshoots", "abc", "abcXYZ|", 5, "abcXY|"],
  ["a paste that overshoots in the middle", "abcd", "aXYZ|bcd", 5, "aX|bcd"],
  ["an emoji with room for half of it", "abcd", "abcd😀|", 5, "abcd|"],
  ["a deletion that leaves the text too long", "abcdefgh", "abcdefg|", 5, "abcdefgh|"],
  ["a deletion with the limit for such a text", "abcdefgh", "abcdefg|", limitFor("abcdefgh", 5), "abcdefg|"],
  ["no limit", "abcde", "abcdeX|", 0, "abcdeX|"],
])("%s", (_, before, after, maxLength, kept) => {
  expect(edit(before, after, maxLength)).toBe(kept);
});
