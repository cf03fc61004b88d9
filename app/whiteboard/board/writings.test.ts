import { expect, test } from "vitest";
import { hasRoomForText, textsIn, wrapText } from "./writings";

/** Each code point is 10 wide. */
const measure = (line: string) => [...line].length * 10;

test.each<[string, string, number, string[]]>([
  ["a text that just fits", "abcdefghijklmnop", 160, ["abcdefghijklmnop"]],
  ["a longer text breaks before the first letter that does not fit", "abcdefg", 50, ["abcde", "fg"]],
  ["line breaks", "ab\n\ncdefghij", 50, ["ab", "", "cdefg", "hij"]],
  ["surrogate pairs stay whole", "😀😀😀😀😀😀😀", 50, ["😀😀😀😀😀", "😀😀"]],
  ["families stay together", "👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦", 150, ["👨‍👩‍👧‍👦👨‍👩‍👧‍👦", "👨‍👩‍👧‍👦"]],
  ["flags stay whole, however many there are", "🇩🇪".repeat(12), 230, ["🇩🇪".repeat(11), "🇩🇪"]],
  ["letters keep their vowel signs", "किकिकिकि", 70, ["किकिकि", "कि"]],
  ["no space at all", "aकि😀", -5, ["a", "कि", "😀"]],
])("%s", (_, text, room, lines) => {
  expect(wrapText(text, measure, room, 10)).toEqual(lines);
});

test("a very long text is measured only as far as it is visible", () => {
  let measured = 0;
  const counting = (line: string) => {
    measured += line.length;
    return measure(line);
  };
  expect(wrapText("w".repeat(200_000), counting, 1000, 10)).toHaveLength(10);
  expect(measured).toBeLessThan(20_000);
});

test("a long text without any width is measured in pieces", () => {
  const lengths: number[] = [];
  wrapText("\u0301".repeat(100_000), (line) => lengths.push(line.length) * 0, 1000, 10);
  expect(Math.max(...lengths)).toBeLessThan(1000);
});

test("a flood of tiny texts hides no texts of others, and its author is told that the page is full", () => {
  const text = (uid: string, paintId: number) => {
    return { uid, pageId: 1, paintId, timeStamp: paintId, content: { text: "<b>a", matrix: [] } };
  };
  const drawings = [...Array.from({ length: 3000 }, (_, paintId) => text("7", paintId)), text("8", 3000)];
  const shown = textsIn(drawings);
  expect(shown.length).toBeLessThan(600);
  expect(shown.at(-1)?.uid).toBe("8");
  expect(["7", "8"].map((uid) => hasRoomForText(drawings, uid))).toEqual([false, true]);
});
