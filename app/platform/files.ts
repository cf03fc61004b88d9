import { stores } from "./storage/stores";

/**
 * The files of this profile, by paths such as "/temp/feedback.zip". A folder stands as long as a file lies under it, so
 * none has to be made, and an absent one is an empty one.
 */
export const files = {
  async read(path: string): Promise<Uint8Array> {
    const bytes = await (await stores()).get("files", checked(path));
    if (!bytes) throw new Error(`There is no file "${path}"`);
    return bytes;
  },

  async readText(path: string): Promise<string> {
    return new TextDecoder().decode(await files.read(path));
  },

  async write(path: string, content: Uint8Array | string): Promise<void> {
    const bytes = typeof content === "string" ? new TextEncoder().encode(content) : content;
    await (await stores()).put("files", bytes, checked(path));
  },

  /** The paths of the files in a folder, in order of their names; with `deep` also those in its folders. */
  async list(folder: string, { deep = false } = {}): Promise<string[]> {
    const paths = await (await stores()).getAllKeys("files", under(folder));
    return deep ? paths : paths.filter((path) => !path.includes("/", folder.length + 1));
  },

  /** The bytes of a file, or of all files under a folder. */
  async size(path: string): Promise<number> {
    const store = (await stores()).transaction("files").store;
    const found = [await store.get(checked(path)), ...(await store.getAll(under(path)))];
    return found.reduce((sum, bytes) => sum + (bytes?.length ?? 0), 0);
  },

  /** Removes a file, or a folder with all that it holds. */
  async remove(path: string): Promise<void> {
    const { store, done } = (await stores()).transaction("files", "readwrite");
    await Promise.all([store.delete(checked(path)), store.delete(under(path)), done]);
  },
};

function checked(path: string): string {
  if (/^(\/[^/]+)+$/.test(path) && !path.split("/").includes("..")) return path;
  throw new Error(`"${path}" is no path of a file`);
}

function under(folder: string): IDBKeyRange {
  return IDBKeyRange.bound(`${checked(folder)}/`, `${folder}/\uffff`);
}
