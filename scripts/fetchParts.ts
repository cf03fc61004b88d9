import { createHash } from "node:crypto";
import { fileURLToPath } from "node:url";
import type { Plugin, Rolldown } from "vite";

const viteHelper = "\0vite/preload-helper.js";
const ours = fileURLToPath(new URL("../app/platform/parts/importPart.ts", import.meta.url));
const place = '<meta name="parts" content="" />';

interface Wishes {
  /** Folders whose parts are prefetched first. */
  first: readonly string[];
  /** Folders whose parts are never prefetched. */
  never: readonly string[];
}

/**
 * Makes the app fetch the files of a part before it imports it: Vite wraps each `import()` in its own helper, and this
 * plugin replaces that helper with ours. It also gives `index.html` the list of all these files.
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
            hostType === "html" ? files : [...new Set([part, ...files])],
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
        if (page?.type !== "asset" || !String(page.source).includes(place)) this.error(`index.html lacks ${place}`);
        const list = JSON.stringify(partFiles(bundle, wishes));
        // Browsers cache the files for ever, so a changed list needs a new address.
        const version = createHash("sha256").update(list).digest("hex").slice(0, 8);
        const fileName = `assets/parts-${version}.json`;
        this.emitFile({ type: "asset", fileName, source: list });
        page.source = String(page.source).replace(place, place.replace('""', `"/${fileName}"`));
      },
    },
  };
}

type Chunk = Rolldown.OutputChunk;

/** The files of all parts that the first page can lead to, without its own, and the pictures that they show. */
function partFiles(bundle: Rolldown.OutputBundle, { first, never }: Wishes): string[] {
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
  const files = new Set([...firstFiles, ...pictures, ...chunks.flatMap(filesOf)]);
  for (const file of filesOf(page)) files.delete(file);
  return [...files];
}
