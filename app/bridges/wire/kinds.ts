import type { Value, ValueMap } from "../../../protocol/values";

/** The kinds of arguments, for the tables of operations. */
export const text = (value: string) => value;
export const number = (value: number) => value;
export const flag = (value: boolean) => value;
export const bytes = (value: Uint8Array) => value;
export const texts = (value: readonly string[]) => value;
export const map = (value: ValueMap) => value;

/** Ids are decimal texts in the app and whole numbers on the channels. */
export function id(value: string): number {
  const number = /^\d+$/.test(value) ? Number(value) : Number.NaN;
  if (Number.isSafeInteger(number)) return number;
  throw new TypeError(`"${value}" is no id`);
}

export function optional<Given, Sent>(kind: (value: Given) => Sent) {
  return (value?: Given) => (value === undefined ? undefined : kind(value));
}

/** A member of an enumeration, given as `member({ Name })`: the log calls it "Name.MEMBER". */
export function member<E extends number>(named: Record<string, Record<string, string | E>>) {
  const [[name, members]] = Object.entries(named) as [[string, Record<string, string | E>]];
  return Object.assign((value: E): number => value, { inLog: (sent: Value) => `${name}.${members[String(sent)]}` });
}
