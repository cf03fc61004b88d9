import { readdirSync, readFileSync } from "node:fs";
import { posix, sep } from "node:path";

/**
 * The floor of each folder, from the top. An import goes down: never up, and never to a neighbour on the same floor.
 * Folders further down need no line here: neighbours there just must not import each other in a circle.
 */
const floors: Record<string, readonly (readonly string[])[]> = {
  ".": [["bench"], ["e2e"], ["scripts", "web"], ["host", "service"], ["app"], ["protocol"]],
  app: [
    ["shell"],
    ["links"],
    ["room", "meetings"],
    ["whiteboard", "addressbook", "login", "me"],
    ["components"],
    ["session"],
    ["requests"],
    ["core"],
    ["bridges"],
    ["platform"],
  ],
  "app/room": [["controls", "chat", "score"], ["media"], ["actions"], ["core"]],
};

/** What a folder may import, where that is less than everything below it. */
const sight: Record<string, readonly string[]> = { host: ["app/platform", "protocol"], service: ["protocol"] };

/** The build's own files are on no floor. Only these files may import them. */
const readersOfTheBuild = ["scripts/buildFacts.ts", "scripts/dev.ts", "service/http/serveApp.ts"];

const imported = /(?:\bfrom|\bimport)\s*\(?\s*["'](\.{1,2}\/[^"'?]+)/g;

/** For each folder: the imports between its subfolders, each with a pair of files as an example. */
type Neighbours = Map<string, Map<string, string>>;

const faults = new Set<string>();
const neighbours = new Map<string, Neighbours>();

/** Code from others, and the data folder of a service that runs here. */
const notOurs = ["node_modules", "data"];

const files = readdirSync(".", { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !entry.name.startsWith(".") && !notOurs.includes(entry.name))
  .flatMap(({ name }) => readdirSync(name, { recursive: true, encoding: "utf8" }).map((file) => `${name}/${file}`))
  .map((file) => file.replaceAll(sep, "/"))
  .filter((file) => /\.tsx?$/.test(file));
const known = new Set(files);

for (const file of files) {
  checkHome(file);
  for (const [, path = ""] of readFileSync(file, "utf8").matchAll(imported)) {
    const target = posix.join(posix.dirname(file), path);
    checkImport(file, [target, `${target}.ts`, `${target}.tsx`].find((name) => known.has(name)) ?? target);
  }
}
for (const folders of neighbours.values()) findRings(folders);
for (const fault of faults) console.error(fault);
if (faults.size > 0) process.exitCode = 1;

function checkHome(file: string): void {
  for (const [parent, levels] of Object.entries(floors)) {
    const inside = posix.relative(parent, file).split("/");
    const [folder = ""] = inside;
    if (folder === ".." || inside.length === 1 || levels.flat().includes(folder)) continue;
    faults.add(`${posix.join(parent, folder)}/ stands on no floor`);
  }
}

function checkImport(from: string, to: string): void {
  const shown = `${from} imports ${to}`;
  const steps = from.split("/");
  const target = to.split("/");
  const fork = steps.findIndex((step, at) => step !== target[at]);
  const parent = steps.slice(0, fork).join("/") || ".";
  const [own = "", other = ""] = [steps[fork], target[fork]];
  // A file may import the files of each folder that contains it, and everything in subfolders of its own.
  if (fork === target.length - 1) {
    if (parent === "." && !readersOfTheBuild.includes(from)) faults.add(`${shown}, which belongs to the build`);
    return;
  }
  if (fork === steps.length - 1) return;

  const seen = parent === "." ? sight[own] : undefined;
  if (seen && !seen.some((folder) => to.startsWith(`${folder}/`))) {
    faults.add(`${shown}, but ${own}/ sees only ${seen.join(" and ")}`);
    return;
  }
  const levels = floors[parent];
  const floorOf = (folder: string) => levels?.findIndex((level) => level.includes(folder)) ?? 0;
  if (levels) {
    if (floorOf(other) <= floorOf(own)) faults.add(`${shown}, but ${other}/ does not stand below ${own}/`);
    return;
  }
  const folders: Neighbours = neighbours.get(parent) ?? new Map();
  neighbours.set(parent, folders.set(own, (folders.get(own) ?? new Map()).set(other, shown)));
}

function findRings(folders: Neighbours): void {
  const done = new Set<string>();
  const visit = (folder: string, road: readonly string[]): void => {
    const start = road.indexOf(folder);
    if (start !== -1) {
      const ring = [...road.slice(start), folder];
      const shown = ring.slice(1).map((next, at) => `  ${folders.get(ring[at] ?? "")?.get(next)}`);
      faults.add([`Folders import each other in a ring: ${ring.join(" > ")}`, ...shown].join("\n"));
      return;
    }
    if (done.has(folder)) return;
    for (const next of folders.get(folder)?.keys() ?? []) visit(next, [...road, folder]);
    done.add(folder);
  };
  for (const folder of folders.keys()) visit(folder, []);
}
