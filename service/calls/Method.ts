import type { Value, ValueMap } from "../../protocol/values";
import type { Caller } from "./Service";

/** What answers one method of a channel. */
export type Method = (args: ValueMap, caller: Caller) => Value | Promise<Value>;
export type Methods = Readonly<Record<string, Method>>;

/** Reads an argument that must be a text; anything else counts as none given. */
export function textOf(value: Value | undefined): string {
  return typeof value === "string" ? value : "";
}

/** Names a device or a page of it. The app's names are shorter; a script may send anything. */
export function nameOf(value: unknown): string {
  // Copied, since a part of a text keeps all of it in memory.
  return typeof value === "string" ? Buffer.from(value.slice(0, 64)).toString() : "";
}

/** Ids travel as numbers here. Inside the service they are decimal texts. */
export function idOf(value: Value | undefined): string {
  return typeof value === "number" && Number.isSafeInteger(value) && value >= 0 ? String(value) : "0";
}
