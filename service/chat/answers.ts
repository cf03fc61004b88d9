import type { Value, ValueMap } from "../../protocol/values";
import type { Caller } from "../calls/Service";
import { Refusal } from "../ground/results";
import { ChatRefusal } from "./joinRoom";

type ChatMethod = (args: ValueMap, caller: Caller) => ValueMap;

/** Gives an answer, or a refusal, the form of the chat's channel. */
export function chatMethod(answer: (args: ValueMap, caller: Caller) => Value | undefined): ChatMethod {
  return (args, caller) => {
    try {
      return { success: true, code: 0, respMsg: "", data: answer(args, caller) ?? null };
    } catch (error) {
      if (error instanceof ChatRefusal) return refused(error.code, error.message);
      if (error instanceof Refusal) return refused(error.rescode, error.message);
      throw error;
    }
  };
}

function refused(code: number, respMsg: string): ValueMap {
  return { success: false, code, respMsg, data: null };
}
