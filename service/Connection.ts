import type { WebSocket } from "ws";
import {
  type AnswerFrame,
  type CallFrame,
  decodeCall,
  type EventFrame,
  encodeFrame,
  idOfOversizedCall,
  largestCall,
} from "../protocol/frames";
import type { Value } from "../protocol/values";
import type { Log } from "./log";

/** A call that the service cannot take at all. Refusals of the functions stand in their answers instead. */
export class CallError extends Error {
  constructor(
    readonly code: "missing" | "unreadable" | "too large" | "failed",
    message: string,
  ) {
    super(message);
  }
}

export type Answerer = (connection: Connection, call: CallFrame) => Value | Promise<Value>;

/** One page of the app. Its calls are handled one after another, and each gets exactly one answer. */
export class Connection {
  private lastCall: Promise<void> = Promise.resolve();

  constructor(
    private readonly socket: WebSocket,
    private readonly answer: Answerer,
    private readonly log: Log,
  ) {
    socket.on("message", (data, isBinary) => {
      // Texts arrive as one buffer.
      const text = isBinary ? "" : String(data);
      this.lastCall = this.lastCall.then(() => this.handle(text));
    });
    socket.on("error", (error) => log(`connection: ${error.message}`));
  }

  send(frame: AnswerFrame | EventFrame): void {
    if (this.socket.readyState === this.socket.OPEN) this.socket.send(encodeFrame(frame));
  }

  private async handle(text: string): Promise<void> {
    let id: number | undefined;
    try {
      if (text.length > largestCall) {
        id = idOfOversizedCall(text);
        throw new CallError("too large", `A call may have ${largestCall} bytes`);
      }
      const call = decodeCall(text);
      id = call.id;
      this.send({ id, r: await this.answer(this, call) });
    } catch (error) {
      const known = error instanceof CallError || (error instanceof Error && error.name === "FrameError");
      this.log(`call refused: ${error instanceof Error ? (known ? error.message : error.stack) : error}`);
      if (id === undefined) return;
      const code = error instanceof CallError ? error.code : "failed";
      this.send({ id, e: { code, message: known ? (error as Error).message : "The service failed" } });
    }
  }
}
