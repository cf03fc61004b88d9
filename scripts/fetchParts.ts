import { fileURLToPath } from "node:url";
import type { Plugin } from "vite";

const viteHelper = "\0vite/preload-helper.js";
const ours = fileURLToPath(new URL("../app/platform/parts/importPart.ts", import.meta.url));

/** Vite puts a helper of its own around each `import()`. This puts ours in its place. */
export function fetchParts(): Plugin {
  let isAskedFor = false;
  return {
    name: "fetch-parts",
    apply: "build",
    config: () => ({
      build: {
        modulePreload: {
          // Vite leaves out the part itself where it is all that is needed.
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
    generateBundle() {
      if (!isAskedFor) this.error("Vite no longer asks for its helper, so ours takes no effect");
    },
  };
}
