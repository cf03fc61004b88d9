/** What a channel can carry: null, booleans, finite numbers, texts, bytes, lists and plain objects. */
export type Value =
  null | boolean | number | string | Uint8Array | readonly Value[] | { readonly [key: string]: Value };

/** The arguments of a call, and most replies. */
export type ValueMap = { readonly [key: string]: Value };

export function isValueMap(value: unknown): value is ValueMap {
  return typeof value === "object" && value !== null && !Array.isArray(value) && !(value instanceof Uint8Array);
}

/** A deep copy. `undefined` becomes null; a value that no channel can carry throws a TypeError that names its place. */
export function copyValue(value: unknown, place = "value"): Value {
  switch (typeof value) {
    case "undefined":
      return null;
    case "boolean":
    case "string":
      return value;
    case "number":
      if (!Number.isFinite(value)) throw new TypeError(`${place} is not a finite number`);
      return value;
    case "object":
      return value === null ? null : copyObject(value, place);
    default:
      throw new TypeError(`${place} is a ${typeof value}`);
  }
}

function copyObject(value: object, place: string): Value {
  if (value instanceof Uint8Array) return value.slice();
  if (Array.isArray(value)) return value.map((item, index) => copyValue(item, `${place}[${index}]`));
  const prototype = Object.getPrototypeOf(value);
  if (prototype !== Object.prototype && prototype !== null) throw new TypeError(`${place} is no plain object`);
  // Entries, not assignments: a key named "__proto__" stays a plain key.
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, copyValue(item, `${place}.${key}`)]));
}
