import { expect, test } from "vitest";
import { PoorLine } from "./PoorLine";

/** The second and the new size of each change. `takes` is the largest size that the line can carry. */
function follow(takes: number, seconds: number): string[] {
  const line = new PoorLine();
  const changes: string[] = [];
  for (let second = 2; second <= seconds; second += 2) {
    const before = line.size;
    line.look(line.size > takes ? 0.4 : 0.01, 1000 * second);
    if (line.size !== before) changes.push(`${second}: ${line.size}`);
  }
  return changes;
}

test.each([
  ["a good line keeps the full size", 2, 300, []],
  [
    "a line for small videos tries again after 30 s, then after twice as long each time",
    1,
    250,
    ["2: 1", "32: 2", "34: 1", "94: 2", "96: 1", "216: 2", "218: 1"],
  ],
  [
    "a line for voices only gets no video if small videos are too much, too",
    0,
    110,
    ["2: 1", "10: 0", "40: 1", "48: 0", "108: 1"],
  ],
])("%s", (_, takes, seconds, changes) => {
  expect(follow(takes, seconds)).toEqual(changes);
});

test("the small size of a shared screen gets more time before it counts as too much", () => {
  const line = new PoorLine();
  const sizes = Array.from({ length: 7 }, (_, look) => {
    line.look(0.4, 2000 * look, true);
    return line.size;
  });
  expect(sizes).toEqual([1, 1, 1, 1, 1, 1, 0]);
});
