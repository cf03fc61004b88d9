import { execSync } from "node:child_process";
import { createHash } from "node:crypto";
import { readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { readBuildFacts } from "./buildFacts";
import { dropOldFiles } from "./dropOldFiles";

/** Everything that the build reads. The lock file in `node_modules` lists the installed packages. */
const folders = ["app", "host", "protocol", "scripts", "web"];
const files = [
  "buf.gen.yaml",
  "buf.yaml",
  "index.html",
  "node_modules/.package-lock.json",
  "tsconfig.json",
  "vite.config.ts",
];

/** Builds the app, unless nothing has changed since its last build: during a restart, people in meetings wait. */
export async function buildApp(folder: string): Promise<void> {
  const note = join(folder, ".builtFrom");
  if (isFile(note) && readFileSync(note, "utf8") === fingerprint()) return;
  // The note is written last, so a build that was interrupted is repeated.
  rmSync(note, { force: true });
  execSync("npm run --silent generate", { stdio: "inherit" });
  // Taken before the build: a source that changes during the build is built at the next start.
  const builtFrom = fingerprint();
  dropOldFiles(folder);
  const { build } = await import("vite");
  await build({ logLevel: "warn" });
  writeFileSync(note, builtFrom);
}

/** Reads the contents, since unpacked files may have old times. */
function fingerprint(): string {
  const hash = createHash("sha256").update(JSON.stringify(readBuildFacts()));
  const inside = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: "utf8" }).map((name) => join(folder, name)),
  );
  for (const file of [...files, ...inside].filter(isFile).sort()) hash.update(`\n${file}\n`).update(readFileSync(file));
  return hash.digest("hex");
}

function isFile(path: string): boolean {
  return statSync(path, { throwIfNoEntry: false })?.isFile() === true;
}
