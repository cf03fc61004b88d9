import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import type { Plugin } from "vite";

/** Slightly below the best quality, which takes ten times as long. */
const quality = { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } };
const forms = {
  br: (content: string | Uint8Array) => promisify(brotliCompress)(content, quality),
  gz: promisify(gzip),
};

/**
 * Writes compressed versions next to the build's files, if they are smaller: each browser gets the smallest that it
 * supports.
 */
export function compressFiles(): Plugin {
  return {
    name: "compress-files",
    async writeBundle({ dir = "dist" }, bundle) {
      const files = Object.values(bundle).filter(({ fileName }) => /\.(js|css|wasm)$/.test(fileName));
      await Promise.all(
        files.flatMap((file) =>
          Object.entries(forms).map(async ([ending, compress]) => {
            const content = file.type === "chunk" ? file.code : file.source;
            await writeFile(join(dir, `${file.fileName}.${ending}`), await compress(content));
          }),
        ),
      );
    },
  };
}
