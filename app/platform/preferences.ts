import { KeptValues } from "./storage/KeptValues";
import type { Preference } from "./storage/stores";

const kept = new KeptValues("preferences");

async function read<Kind extends Preference>(
  key: string,
  kind: string,
  isKind: (value: Preference) => value is Kind,
): Promise<Kind | null> {
  const value = await kept.get(key);
  if (value === null || isKind(value)) return value;
  throw new TypeError(`The preference "${key}" holds no ${kind}`);
}

/** The settings of this profile: null where nothing is stored, an error where the key holds another kind of value. */
export const preferences = {
  text: (key: string) => read(key, "text", (value) => typeof value === "string"),
  flag: (key: string) => read(key, "flag", (value) => typeof value === "boolean"),
  integer: (key: string) => read(key, "integer", (value) => typeof value === "number"),
  texts: async (key: string) => (await read(key, "list of texts", isTexts))?.slice() ?? null,

  /** The next read gives the new value, also before this is done. Answers whether the value will outlive the page. */
  async set(key: string, value: Preference): Promise<boolean> {
    if (typeof value === "number" && !Number.isSafeInteger(value)) throw new TypeError(`${value} is no integer`);
    return kept.set(key, value);
  },

  remove: (key: string) => kept.remove(key),
};

function isTexts(value: Preference): value is readonly string[] {
  return Array.isArray(value);
}
