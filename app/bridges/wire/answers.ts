import { asMap, asNumber, asText, orNone, type Reader, UnreadableError } from "./readers";

/** An SDK's answer. A failure is part of it: the call itself never rejects. */
export interface Answer<Data = unknown> {
  success: boolean;
  /** The SDK's result code; -1 where no answer came. */
  code: number;
  /** What the SDK says about a failure. */
  message: string;
  /** Comes with success only. */
  data?: Data;
}

const reader = <Data>(read: Reader<Answer<Data>>): Reader<Answer<Data>> => Object.assign(read, { failed: noAnswer });

/** Reads {success, code, message, data}. Without `success`, the call has failed. */
export function answerWith<Data>(readData: Reader<Data>): Reader<Answer<Data>> {
  return reader((reply) => {
    const { success, code, message, respMsg, data } = asMap(reply);
    const answer = {
      success: success === true,
      code: Number.isInteger(code) ? (code as number) : 0,
      message: [message, respMsg].find((text) => typeof text === "string") ?? "",
    };
    return answer.success ? { ...answer, data: readData(data) } : answer;
  });
}

export const answer = answerWith(() => undefined);

/** Reads {code, error} and the data, which are further fields of the same reply. Code 0 is success. */
export function codeWith<Data>(readData: Reader<Data>): Reader<Answer<Data>> {
  return reader((reply) => {
    const { code, error } = asMap(reply);
    const answer = { code: orNone(asNumber)(code) ?? -1, message: orNone(asText)(error) ?? "" };
    const success = answer.code === 0 && !answer.message;
    return success ? { ...answer, success, data: readData(reply) } : { ...answer, success };
  });
}

function noAnswer(error: unknown): Answer<never> {
  const unreadable = error instanceof UnreadableError;
  const message = error instanceof Error ? error.message : String(error);
  return { success: false, code: -1, message: unreadable ? "Native platform invalid data type" : message };
}
