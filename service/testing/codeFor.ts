import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";

/** The verification code for an account, from the outbox in the data folder. */
export function codeFor(dataFolder: string, to: string, use?: number): string | undefined {
  const outbox = join(dataFolder, "outbox.jsonl");
  const lines = existsSync(outbox) ? readFileSync(outbox, "utf8").trim().split("\n") : [];
  return lines.map((line) => JSON.parse(line)).find((line) => line.to === to && (use ?? line.use) === line.use)?.code;
}
