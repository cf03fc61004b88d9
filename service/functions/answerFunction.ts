import type { Caller } from "../Service";
import type { Answered } from "./define";
import { presetDoc } from "./presetDoc";

/** Each matter brings the functions that it answers. */
const answered: Answered[] = [presetDoc];

const byName: ReadonlyMap<string, Answered> = new Map(answered.map((called) => [called.name, called]));

/** The answer's bytes, or nothing for a function that does not exist. */
export function answerFunction(name: string, request: Uint8Array, caller: Caller): Uint8Array | undefined {
  return byName.get(name)?.answer(request, caller);
}
