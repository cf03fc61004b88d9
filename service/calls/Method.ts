import type { Value, ValueMap } from "../../protocol/values";
import type { Caller } from "./Service";

/** What answers one method of a channel. */
export type Method = (args: ValueMap, caller: Caller) => Value | Promise<Value>;
export type Methods = Readonly<Record<string, Method>>;

/** Reads a text argument. Anything else counts as missing. */
export function textOf(value: Value | undefined): string {
  return typeof value === "string" ? value : "";
}

/** Reads the name of a device or a page, cut to 64 characters: a script may send anything. */
export function nameOf(value: unknown): string {
  // Copied, since a slice keeps the whole text in memory.
  return typeof value === "string" ? Buffer.from(value.slice(0, 64)).toString() : "";
}

/** Ids travel as numbers here. Inside the service they are decimal texts. */
export function idOf(value: Value | undefined): string {
  return typeof value === "number" && Number.isSafeInteger(value) && value >= 0 ? String(value) : "0";
}
