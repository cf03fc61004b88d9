import { isIOS } from "../../platform/device/platformKind";
import { files } from "../../platform/storage/files";

const cacheFolder = "/temp";

/** The app's temporary files. iOS manages them itself, so there the size is 0 and nothing is deleted. */
export const FileUtil = {
  /** Their size, as in "1.50M". */
  async loadCache(): Promise<string> {
    return sizeText(isIOS() ? 0 : await files.size(cacheFolder));
  },

  /** Rejects if a file could not be deleted. `loadCache` then returns the size of the rest. */
  async clearCache(): Promise<void> {
    if (!isIOS()) await files.remove(cacheFolder);
  },
};

export function sizeText(bytes: number): string {
  let size = bytes;
  let unit = 0;
  for (; size > 1024 && unit < 3; unit += 1) size /= 1024;
  return `${size.toFixed(2)}${"BKMG"[unit]}`;
}
