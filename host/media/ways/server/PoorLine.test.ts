import { expect, test } from "vitest";
import { PoorLine } from "./PoorLine";

/** The sizes after each change, with the second of the change. A line takes no more than that size, or all. */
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
  ["a good line stays as it is", 2, 300, []],
  [
    "one for small pictures tries again after 30 s, then after twice as long each time",
    1,
    250,
    ["2: 1", "32: 2", "34: 1", "94: 2", "96: 1", "216: 2", "218: 1"],
  ],
  [
    "one for voices only loses the pictures when smaller ones are too many, too",
    0,
    110,
    ["2: 1", "10: 0", "40: 1", "48: 0", "108: 1"],
  ],
])("%s", (_, takes, seconds, changes) => {
  expect(follow(takes, seconds)).toEqual(changes);
});
