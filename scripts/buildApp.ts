import { execSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { dropOldFiles } from "./dropOldFiles";

/** What the build is made from, besides the settings. `node_modules/.package-lock.json` lists the installed packages. */
const folders = ["app", "host", "protocol", "scripts", "service/ground", "web"];
const files = ["index.html", "package.json", "node_modules/.package-lock.json", "tsconfig.json", "vite.config.ts"];

/** Builds the app, unless nothing has changed since its last build: during a restart, people in meetings wait. */
export async function buildApp(folder: string, settingsFile: string): Promise<void> {
  const noted = join(folder, ".madeFrom");
  if (existsSync(noted) && readFileSync(noted, "utf8") === fingerprint(settingsFile)) return;
  // A build that is cut off leaves none.
  rmSync(noted, { force: true });
  execSync("npm run --silent generate", { stdio: "inherit" });
  // Taken before the build: a source that changes meanwhile is built at the next start.
  const madeFrom = fingerprint(settingsFile);
  dropOldFiles(folder);
  const { build } = await import("vite");
  await build({ logLevel: "warn" });
  writeFileSync(noted, madeFrom);
}

/** By content: copies and archives may keep the times of their files. */
function fingerprint(settingsFile: string): string {
  const sources = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: "utf8" }).map((name) => join(folder, name)),
  );
  const hash = createHash("sha256");
  for (const file of [settingsFile, ...files, ...sources.sort()]) {
    if (existsSync(file) && statSync(file).isFile()) hash.update(`\n${file}\n`).update(readFileSync(file));
  }
  return hash.digest("hex");
}
