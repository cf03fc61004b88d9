import { isIOS } from "../../platform/device/platformKind";
import { files } from "../../platform/storage/files";

const cacheFolder = "/temp";

/** The app's temporary files. iOS looks after them itself, so there they count as none. */
export const FileUtil = {
  /** Their size, as in "1.50M". */
  async loadCache(): Promise<string> {
    return sizeText(isIOS() ? 0 : await files.size(cacheFolder));
  },

  /** Rejects when something could not be deleted; `loadCache` then tells what is left. */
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
