import { isValueMap, type Value, type ValueMap } from "../../../protocol/values";

/** The other side sent a value of the wrong type. */
export class UnreadableError extends TypeError {
  override name = "UnreadableError";

  constructor(wanted: string, value: unknown) {
    // The value itself may be a secret.
    super(`${wanted} belongs where ${value === null ? "nothing" : `a value of the type "${typeof value}"`} came`);
  }
}

export interface Reader<T> {
  (value: Value | undefined): T;
  /** The result of a call that failed. Without it, the call rejects. */
  failed?: (error: unknown) => T;
}

export const asText: Reader<string> = (value) => {
  if (typeof value === "string") return value;
  throw new UnreadableError("A text", value);
};

export const asNumber: Reader<number> = (value) => {
  if (typeof value === "number") return value;
  throw new UnreadableError("A number", value);
};

export const asFlag: Reader<boolean> = (value) => {
  if (typeof value === "boolean") return value;
  throw new UnreadableError("A flag", value);
};

export const asBytes: Reader<Uint8Array> = (value) => {
  if (value instanceof Uint8Array) return value;
  throw new UnreadableError("Bytes", value);
};

export const asMap: Reader<ValueMap> = (value) => {
  if (isValueMap(value)) return value;
  throw new UnreadableError("A map", value);
};

/** Ids travel as whole numbers; the app keeps them as decimal texts. */
export const asId: Reader<string> = (value) => {
  if (Number.isSafeInteger(value)) return String(value);
  throw new UnreadableError("An id", value);
};

export const asList: Reader<readonly Value[]> = (value) => {
  if (Array.isArray(value)) return value;
  throw new UnreadableError("A list", value);
};

export function listOf<T>(read: Reader<T>): Reader<T[]> {
  return (value) => asList(value).map((item) => read(item));
}

/** The member of an enumeration that has this code, if one has it. */
export function memberOf<E extends number>(enumeration: Record<string, string | E>, code: Value | undefined) {
  return typeof code === "number" && code in enumeration ? (code as E) : undefined;
}

export function orNone<T>(read: Reader<T>): Reader<T | undefined> {
  return (value) => (value === undefined || value === null ? undefined : read(value));
}

type Present<Fields extends Record<string, Reader<unknown>>> = {
  [Name in keyof Fields]?: Exclude<ReturnType<Fields[Name]>, undefined>;
};

/** A record of these fields, each of which may be absent. */
export function recordOf<Fields extends Record<string, Reader<unknown>>>(fields: Fields): Reader<Present<Fields>> {
  return (value) => {
    const map = asMap(value);
    const present = Object.keys(fields).filter((name) => (map[name] ?? null) !== null);
    return Object.fromEntries(present.map((name) => [name, fields[name]?.(map[name])])) as Present<Fields>;
  };
}

/** For optional replies: undefined if there is none or the call failed. */
export function noneIfFailed<T>(read: Reader<T>): Reader<T | undefined> {
  return Object.assign(orNone(read), { failed: () => undefined });
}

export const ignored: Reader<void> = () => {};

/** For calls that nobody waits for: a failure is only logged. */
export const noAnswer: Reader<void> = Object.assign(() => {}, { failed: () => {} });
