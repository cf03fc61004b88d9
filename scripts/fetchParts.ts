import { createHash } from "node:crypto";
import { fileURLToPath } from "node:url";
import type { Plugin, Rolldown } from "vite";

const viteHelper = "\0vite/preload-helper.js";
const isAhead = (file: string) => file.startsWith("assets/ahead-");
const ours = fileURLToPath(new URL("../app/platform/parts/importPart.ts", import.meta.url));

interface Wishes {
  /** Modules by the name of a tag in `index.html`, which gets the names of all files that they need. */
  lists: Readonly<Record<string, readonly string[]>>;
  /** Folders whose parts are prefetched first. */
  first: readonly string[];
  /** Folders whose parts are never prefetched. */
  never: readonly string[];
}

/**
 * Makes the app fetch the files of a part before it imports it: Vite wraps each `import()` in its own helper, and this
 * plugin replaces that helper with ours. It also gives `index.html` the list of all these files, and those that a
 * signed-in user needs first.
 */
export function fetchParts(wishes: Wishes): Plugin {
  let isAskedFor = false;
  return {
    name: "fetch-parts",
    apply: "build",
    config: () => ({
      build: {
        modulePreload: {
          // Vite leaves out the part itself if it has no dependencies.
          resolveDependencies: (part, files, { hostType }) =>
            hostType === "html" ? files.filter((file) => !isAhead(file)) : [...new Set([part, ...files])],
        },
      },
    }),
    load(id) {
      if (id !== viteHelper) return undefined;
      isAskedFor = true;
      return `export { importPart as __vitePreload } from ${JSON.stringify(ours)};`;
    },
    generateBundle: {
      // By then Vite has written the page.
      order: "post",
      handler(_, bundle) {
        if (!isAskedFor) this.error("Vite no longer asks for its helper, so ours takes no effect");
        const page = bundle["index.html"];
        // The tests build pages of their own, too.
        if (page?.type !== "asset") return;
        const replace = (place: string | RegExp, content: string) => {
          const html = String(page.source);
          page.source = html.replace(place, content);
          if (page.source === html) this.error(`index.html lacks ${place}`);
        };
        const fill = (name: string, content: string) =>
          replace(`<meta name="${name}" content="" />`, `<meta name="${name}" content="${content}" />`);
        const { parts, lists } = findFiles(bundle, wishes);
        for (const [name, files] of Object.entries(lists)) fill(name, files.join(" "));
        // If a preload fails, Safari never loads this file again, not even after a reload. A script is requested as early.
        replace(
          /<link rel="modulepreload" crossorigin href="(.*?)">/g,
          '<script type="module" crossorigin src="$1"></script>',
        );
        const list = JSON.stringify(parts);
        // Browsers cache the files for ever, so a changed list needs a new address.
        const version = createHash("sha256").update(list).digest("hex").slice(0, 8);
        const fileName = `assets/parts-${version}.json`;
        this.emitFile({ type: "asset", fileName, source: list });
        fill("parts", `/${fileName}`);
        // Vite joins the page's scripts into one, which imports this one. But it must run before the other has arrived.
        const [ahead] = Object.keys(bundle).filter(isAhead);
        if (!ahead) this.error("web/ahead.ts has no file of its own");
        replace("<script", `<script type="module" crossorigin src="/${ahead}"></script>\n    <script`);
      },
    },
  };
}

type Chunk = Rolldown.OutputChunk;

/** The files of all parts that the first page can lead to, without its own, and the pictures that they show. */
function findFiles(bundle: Rolldown.OutputBundle, { first, never, lists }: Wishes) {
  const isIn = (folders: readonly string[], { facadeModuleId }: Chunk) =>
    folders.some((folder) => facadeModuleId?.includes(`/${folder}/`));
  const follow = (start: Chunk, namesFrom: (chunk: Chunk) => readonly string[]) => {
    // The loop also visits entries that are added while it runs.
    const found = new Set([start]);
    for (const chunk of found) {
      for (const name of namesFrom(chunk)) {
        const file = bundle[name];
        if (file?.type === "chunk" && !isIn(never, file)) found.add(file);
      }
    }
    return [...found];
  };
  const filesOf = (chunk: Chunk) =>
    follow(chunk, ({ imports }) => imports).flatMap(({ fileName, viteMetadata }) => [
      fileName,
      ...(viteMetadata?.importedCss ?? []),
    ]);

  const page = Object.values(bundle).find(
    (file) => file.type === "chunk" && file.isEntry && file.facadeModuleId?.endsWith("/index.html"),
  ) as Chunk;
  const chunks = follow(page, ({ imports, dynamicImports }) => [...imports, ...dynamicImports]);
  const pictures = Object.keys(bundle).filter((name) => name.endsWith(".svg"));
  const firstFiles = chunks.filter((chunk) => isIn(first, chunk)).flatMap(filesOf);
  const ownFiles = new Set(filesOf(page));
  const others = (files: readonly string[]) => [...new Set(files)].filter((file) => !ownFiles.has(file));
  const chunkOf = (module: string) => {
    const found = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(`/${module}`)));
    if (!found) throw new Error(`No part holds ${module}`);
    return found;
  };
  const filesFor = (modules: readonly string[]) => others(modules.flatMap((module) => filesOf(chunkOf(module))));
  const needed = Object.fromEntries(Object.entries(lists).map(([name, modules]) => [name, filesFor(modules)]));
  const neededFirst = Object.values(needed).flat();
  return { parts: others([...neededFirst, ...firstFiles, ...pictures, ...chunks.flatMap(filesOf)]), lists: needed };
}
