import { existsSync, readdirSync, rmSync, statSync, utimesSync } from "node:fs";
import { join } from "node:path";

const hour = 3_600_000;
const week = 7 * 24 * hour;

/**
 * Call this before a new build. Files of earlier builds are kept for a week after their last use: pages that are still
 * open load their later parts from them.
 */
export function dropOldFiles(folder: string): void {
  if (!existsSync(folder)) return;
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" })
    .map((name) => join(folder, name))
    .filter((file) => statSync(file).isFile());
  const written = new Map(files.map((file) => [file, statSync(file).mtimeMs]));
  const lastBuild = Math.max(...written.values()) - hour;
  const now = new Date();
  for (const [file, time] of written) {
    // The last build was in use until now.
    if (time > lastBuild) utimesSync(file, now, now);
    else if (now.getTime() - time > week) rmSync(file);
  }
}
