import { readFileSync } from "node:fs";
import type { Plugin } from "vite";

const licencesFile = "licences.txt";

/** Vite writes the licences of packages whose scripts are in the app. This adds others, such as those of fonts. */
export function addLicences(files: readonly string[]): Plugin {
  return {
    name: "add-licences",
    apply: "build",
    config: () => ({ build: { license: { fileName: licencesFile } } }),
    generateBundle: {
      // By then Vite has written its list.
      order: "post",
      handler(_, bundle) {
        const list = bundle[licencesFile];
        if (list?.type !== "asset") this.error(`Vite has not written ${licencesFile}`);
        const texts = files.map((file) => `\n## ${file}\n\n${readFileSync(`node_modules/${file}`, "utf8").trim()}\n`);
        // With this mark, browsers show the names of the authors correctly.
        list.source = ["\uFEFF", list.source, ...texts].join("");
      },
    },
  };
}
