import { setImmediate } from "node:timers/promises";
import type { WebSocket } from "ws";
import {
  type AnswerFrame,
  type CallFrame,
  decodeCall,
  type EventFrame,
  encodeFrame,
  FrameError,
} from "../../protocol/frames";
import type { Value } from "../../protocol/values";
import { type Log, runAlone } from "../ground/log";

/** A call that the service cannot take at all. Refusals of the functions stand in their answers instead. */
export class CallError extends Error {
  constructor(
    readonly code: "missing" | "too large" | "failed",
    message: string,
  ) {
    super(message);
  }
}

/** Who is signed in on a connection. */
export interface Identity {
  uid: string;
  guest: boolean;
  device: string;
  /** When a guest's token ends, until he has been told to renew it. */
  tokenEnds?: number | undefined;
}

type Language = "zh_CN" | "en_US";

export function languageOf(lcid: Value | undefined): Language {
  return lcid === "zh_CN" ? "zh_CN" : "en_US";
}

/** A frame as it goes out. One that many connections get is written once. */
export function frameBytes(frame: EventFrame | AnswerFrame): Buffer {
  // Many times faster than what works in a browser, too.
  return Buffer.from(encodeFrame(frame, (bytes) => Buffer.from(bytes).toString("base64")));
}

type Answerer = (call: CallFrame) => Value | Promise<Value>;

/** What a page may leave unread before it is cut off; a single frame may be larger. It can come back and ask for the rest. */
const largestBacklog = 64_000_000;

/** Whoever leaves more unread is answered no further call until he has read: his answers would fill the memory. */
const mostUnread = 1_000_000;

/** Calls that may wait for their turn; more stay with the sender. */
const mostWaitingCalls = 20;

/** One page of the app. Its calls are handled one after another, and each gets exactly one answer. */
export class Connection {
  identity: Identity | undefined;
  device = "";
  /** Tells a page that comes back from another one of the same user. */
  page = "";
  /** What the app speaks, as far as it has told. */
  language: Language = "en_US";
  /** Whom the chat has been opened for. */
  chatUid: string | undefined;

  private unansweredPings = 0;
  private readonly waitingCalls: string[] = [];
  private answering: Promise<void> | undefined;
  /** While a call is under way, its events wait: the answer goes out first. */
  private waitingEvents: Buffer[] | undefined;
  /** Goes on when less is unread, or nobody is there any more. */
  private goOn: (() => void) | undefined;

  constructor(
    private readonly socket: WebSocket,
    /** Where it comes from, as limits count it. */
    readonly address: string,
    private readonly answer: Answerer,
    private readonly log: Log,
  ) {
    socket.on("message", (data, isBinary) => {
      // Texts arrive as one buffer.
      this.waitingCalls.push(isBinary ? "" : String(data));
      if (this.waitingCalls.length >= mostWaitingCalls) socket.pause();
      this.answering ??= this.answerAll();
    });
    socket.on("pong", () => {
      this.unansweredPings = 0;
    });
    socket.on("close", () => this.goOn?.());
    socket.on("error", (error) => log(`connection: ${error.message}`));
  }

  /** What came before the end is answered first: a join that waits for its turn must not leave a seat for ever. */
  onEnd(end: (code: number) => void): void {
    this.socket.on("close", async (code) => {
      await this.answering;
      runAlone(this.log, () => end(code));
    });
  }

  get isOpen(): boolean {
    return this.socket.readyState === this.socket.OPEN;
  }

  send(event: EventFrame | Buffer): void {
    const frame = Buffer.isBuffer(event) ? event : frameBytes(event);
    if (this.waitingEvents) this.waitingEvents.push(frame);
    else this.write(frame);
  }

  /** Two unanswered pings count as a lost connection. */
  ping(): void {
    if (this.unansweredPings >= 2) this.socket.terminate();
    else if (this.isOpen) this.socket.ping();
    this.unansweredPings += 1;
  }

  private write(frame: Buffer): void {
    if (!this.isOpen) return;
    if (this.socket.bufferedAmount > largestBacklog) this.socket.terminate();
    else this.socket.send(frame, { binary: false }, () => this.hasTooMuchUnread || this.goOn?.());
  }

  private get hasTooMuchUnread(): boolean {
    return this.isOpen && this.socket.bufferedAmount > mostUnread;
  }

  private async answerAll(): Promise<void> {
    for (let text = this.waitingCalls.shift(); text !== undefined; text = this.waitingCalls.shift()) {
      await this.handle(text);
      if (this.socket.isPaused) this.socket.resume();
      if (this.hasTooMuchUnread) {
        await new Promise<void>((resolve) => {
          this.goOn = resolve;
        });
      }
      // Between two calls the others get their turn.
      if (this.waitingCalls.length > 0) await setImmediate();
    }
    this.answering = undefined;
  }

  private async handle(text: string): Promise<void> {
    this.waitingEvents = [];
    const answer = await this.answerTo(text);
    if (answer) this.write(answer);
    const events = this.waitingEvents;
    this.waitingEvents = undefined;
    for (const event of events) this.write(event);
  }

  private async answerTo(text: string): Promise<Buffer | undefined> {
    let id: number | undefined;
    try {
      const call = decodeCall(text);
      id = call.id;
      return frameBytes({ id, r: await this.answer(call) });
    } catch (error) {
      const isKnown = error instanceof CallError || error instanceof FrameError;
      this.log(`call refused: ${isKnown ? error.message : (error as Error).stack}`);
      if (id === undefined) return undefined;
      const { code, message } = error instanceof CallError ? error : new CallError("failed", "The service failed");
      return frameBytes({ id, e: { code, message } });
    }
  }
}
