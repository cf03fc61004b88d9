import { preferences } from "../../platform/preferences";
import { KVLogger } from "../log/KVLogger";

/** The app's lasting settings, by keys that all features share. What a key does not hold reads as null. */
export const LocalStorage = {
  get: (key: string) => read(key, preferences.text),
  getInt: (key: string) => read(key, preferences.integer),
  getStringList: (key: string) => read(key, preferences.texts),
  getBool,

  set: (key: string, text: string) => preferences.set(key, text),
  setInt: (key: string, value: number) => preferences.set(key, value),
  setStringList: (key: string, texts: readonly string[]) => preferences.set(key, texts),
  setBool: (key: string, flag: boolean) => preferences.set(key, flag),

  remove: (key: string) => preferences.remove(key),
};

async function getBool(key: string): Promise<boolean | null>;
async function getBool(key: string, defaultValue: boolean): Promise<boolean>;
async function getBool(key: string, defaultValue: boolean | null = null): Promise<boolean | null> {
  return (await read(key, preferences.flag)) ?? defaultValue;
}

/** A value of another kind, left behind by an older version, counts as absent. */
async function read<Value>(key: string, ofKind: (key: string) => Promise<Value | null>): Promise<Value | null> {
  try {
    return await ofKind(key);
  } catch (error) {
    if (!(error instanceof TypeError)) throw error;
    KVLogger.logError(error.message, "LocalStorage");
    return null;
  }
}
