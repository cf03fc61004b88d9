import { expect, test } from "vitest";
import { limitCallers } from "./limitCallers";

test("a script that causes lines without end fills no disk, and others still get theirs", () => {
  const written: string[] = [];
  const log = limitCallers((line) => written.push(line));
  const line = "call refused: ".padEnd(1000, ".");
  for (let calls = 0; calls < 100_000; calls += 1) log(line, "198.51.100.7");
  expect(written.length).toBeLessThan(2000);
  expect(written.at(-1)).toContain("left out");
  log("from another caller", "203.0.113.7");
  log("from the service");
  expect(written.slice(-2)).toEqual(["from another caller", "from the service"]);
});
