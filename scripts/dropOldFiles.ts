import { existsSync, readdirSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";

const week = 7 * 24 * 3_600_000;

/** Files of earlier builds are kept for a week: pages that are still open load their later parts from them. */
export function dropOldFiles(folder: string): void {
  if (!existsSync(folder)) return;
  for (const name of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    const file = join(folder, name);
    const facts = statSync(file);
    if (facts.isFile() && Date.now() - facts.mtimeMs > week) rmSync(file);
  }
}
