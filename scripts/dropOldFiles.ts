import { existsSync, readdirSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";

const hour = 3_600_000;
const week = 7 * 24 * hour;

/**
 * Pages that are still open load their later parts from the files of earlier builds. A file is kept for a week after
 * the first build that no longer wrote it.
 */
export function dropOldFiles(folder: string): void {
  if (!existsSync(folder)) return;
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" })
    .map((name) => join(folder, name))
    .map((file) => ({ file, facts: statSync(file) }))
    .filter(({ facts }) => facts.isFile());
  const times = files.map(({ facts }) => facts.mtimeMs).sort((a, b) => a - b);
  for (const { file, facts } of files) {
    // Each build writes all of its files anew, within less than an hour.
    const nextBuild = times.find((time) => time > facts.mtimeMs + hour);
    if (nextBuild !== undefined && Date.now() - nextBuild > week) rmSync(file);
  }
}
