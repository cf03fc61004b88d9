import { preferences } from "../../platform/storage/preferences";
import type { Preference } from "../../platform/storage/stores";
import { KVLogger } from "../log/KVLogger";

/**
 * The app's persistent settings. All features share the keys. A missing value reads as null. A written value can be
 * read at once; the write resolves to whether the value will still be there after a reload.
 */
export const LocalStorage = {
  get: (key: string) => read(key, "text", (value) => typeof value === "string"),
  getInt: (key: string) => read(key, "integer", (value) => typeof value === "number"),
  getStringList: async (key: string) => (await read(key, "list of texts", isTexts))?.slice() ?? null,
  getBool,

  set: (key: string, text: string) => preferences.set(key, text),
  setStringList: (key: string, texts: readonly string[]) => preferences.set(key, texts),
  setBool: (key: string, flag: boolean) => preferences.set(key, flag),
  async setInt(key: string, value: number): Promise<boolean> {
    if (!Number.isSafeInteger(value)) throw new TypeError(`${value} is no integer`);
    return preferences.set(key, value);
  },

  remove: (key: string) => preferences.remove(key),
};

async function getBool(key: string): Promise<boolean | null>;
async function getBool(key: string, defaultValue: boolean): Promise<boolean>;
async function getBool(key: string, defaultValue: boolean | null = null): Promise<boolean | null> {
  return (await read(key, "flag", (value) => typeof value === "boolean")) ?? defaultValue;
}

/** A value of the wrong type, written by an older version, counts as missing. */
async function read<Kind extends Preference>(
  key: string,
  kind: string,
  isKind: (value: Preference) => value is Kind,
): Promise<Kind | null> {
  const value = await preferences.get(key);
  if (value === null || isKind(value)) return value;
  KVLogger.logError(`The preference "${key}" holds no ${kind}`, "LocalStorage");
  return null;
}

function isTexts(value: Preference): value is readonly string[] {
  return Array.isArray(value);
}
