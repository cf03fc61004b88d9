import { fromBase64, toBase64 } from "./base64";
import { isValueMap, type Value, type ValueMap } from "./values";

/**
 * The frames of the WebSocket between a page and the service: JSON texts in which bytes stand as {"b64": "…"}.
 * A call gets exactly one answer: its reply `r`, or the error `e`.
 */
export type CallFrame = { id: number; ch: string; m: string; a: Value };
export type AnswerFrame = { id: number; r: Value } | { id: number; e: { code: string; message: string } };
/** `n` numbers the events of a room, so that a page that was cut off can ask for what it missed. */
export type EventFrame = { n?: number; ch: string; d: ValueMap };

/** The longest frame that a page may send, in characters. Frames to a page may be of any size. */
export const largestCall = 1_000_000;

export class FrameError extends Error {
  override name = "FrameError";
}

export function encodeFrame(frame: CallFrame | AnswerFrame | EventFrame, encodeBytes = toBase64): string {
  return JSON.stringify(frame, (_key, value) => (value instanceof Uint8Array ? { b64: encodeBytes(value) } : value));
}

export function decodeCall(text: string): CallFrame {
  const { id, ch, m, a } = read(text, callOf);
  if (!isId(id) || typeof ch !== "string" || typeof m !== "string") throw new FrameError("not a call");
  return { id, ch, m, a: a ?? null };
}

/** Only requests carry bytes to the service. If whole frames were searched, a script could slow the service down. */
function callOf(text: string): unknown {
  const frame = JSON.parse(text);
  const request = frame?.a?.mRequestData;
  if (isBytes(request)) frame.a.mRequestData = fromBase64(request.b64);
  return frame;
}

export function decodeAnswerOrEvent(text: string): AnswerFrame | EventFrame {
  const frame = read(text, answerOrEventOf);
  const { id, r, e, n, ch, d } = frame;
  if (isId(id)) {
    if (isValueMap(e)) return { id, e: { code: String(e.code), message: String(e.message) } };
    return { id, r: r ?? null };
  }
  if (typeof ch !== "string" || !isValueMap(d)) throw new FrameError("neither an answer nor an event");
  return typeof n === "number" ? { n, ch, d } : { ch, d };
}

function answerOrEventOf(text: string): unknown {
  return JSON.parse(text, (_key, item) => (isBytes(item) ? fromBase64(item.b64) : item));
}

function read(text: string, frameOf: (text: string) => unknown): ValueMap {
  let value: unknown;
  try {
    value = frameOf(text);
  } catch {
    throw new FrameError("not a frame");
  }
  if (!isValueMap(value)) throw new FrameError("not a frame");
  return value;
}

function isId(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0;
}

function isBytes(value: unknown): value is { b64: string } {
  if (typeof value !== "object" || value === null || !("b64" in value)) return false;
  return typeof value.b64 === "string" && Object.keys(value).length === 1;
}
