import { stores } from "./stores";

/**
 * The files of this profile, by paths such as "/temp/feedback.zip". Folders are never created: a folder exists while
 * there is a file in it, and a missing one counts as empty.
 */
export const files = {
  async read(path: string): Promise<Uint8Array> {
    const pieces = await (await stores()).getAll("files", piecesOf(path));
    if (pieces.length === 0) throw new Error(`There is no file "${path}"`);
    return joined(pieces);
  },

  async readText(path: string): Promise<string> {
    return new TextDecoder().decode(await files.read(path));
  },

  async write(path: string, content: Uint8Array | string): Promise<void> {
    const { store, done } = (await stores()).transaction("files", "readwrite");
    await Promise.all([store.delete(piecesOf(path)), store.put(bytesOf(content), [path, 0]), done]);
  },

  /** Adds to the end of a file, new or not, without touching what it holds. */
  async append(path: string, content: Uint8Array | string): Promise<void> {
    const { store, done } = (await stores()).transaction("files", "readwrite");
    const pieces = await store.count(piecesOf(path));
    await Promise.all([store.put(bytesOf(content), [path, pieces]), done]);
  },

  /** The paths of the files in a folder, in order of their names; with `deep` also those in its folders. */
  async list(folder: string, { deep = false } = {}): Promise<string[]> {
    const keys = await (await stores()).getAllKeys("files", allUnder(folder));
    const paths = [...new Set(keys.map(([path]) => path))];
    return deep ? paths : paths.filter((path) => !path.includes("/", folder.length + 1));
  },

  /** The bytes of a file, or of all files under a folder. */
  async size(path: string): Promise<number> {
    const { store } = (await stores()).transaction("files");
    const [own, under] = await Promise.all([store.getAll(piecesOf(path)), store.getAll(allUnder(path))]);
    return lengthOf([...own, ...under]);
  },

  /** Removes a file, or a folder with all that it holds. */
  async remove(path: string): Promise<void> {
    const { store, done } = (await stores()).transaction("files", "readwrite");
    await Promise.all([store.delete(piecesOf(path)), store.delete(allUnder(path)), done]);
  },
};

function checked(path: string): string {
  if (/^(\/[^/]+)+$/.test(path) && !path.split("/").includes("..")) return path;
  throw new Error(`"${path}" is no path of a file`);
}

// IndexedDB sorts an array after every number, so `[]` ends the range of one path's pieces.
function piecesOf(path: string): IDBKeyRange {
  return IDBKeyRange.bound([checked(path)], [path, []]);
}

function allUnder(folder: string): IDBKeyRange {
  return IDBKeyRange.bound([`${checked(folder)}/`], [`${folder}/\uffff`]);
}

function bytesOf(content: Uint8Array | string): Uint8Array {
  return typeof content === "string" ? new TextEncoder().encode(content) : content;
}

function lengthOf(pieces: readonly Uint8Array[]): number {
  return pieces.reduce((sum, { length }) => sum + length, 0);
}

function joined(pieces: readonly Uint8Array[]): Uint8Array {
  const [first] = pieces;
  if (first && pieces.length === 1) return first;
  const whole = new Uint8Array(lengthOf(pieces));
  let at = 0;
  for (const piece of pieces) {
    whole.set(piece, at);
    at += piece.length;
  }
  return whole;
}
