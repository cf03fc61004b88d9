import { setImmediate } from "node:timers/promises";
import type { WebSocket } from "ws";
import {
  type AnswerFrame,
  type CallFrame,
  decodeCall,
  type EventFrame,
  encodeFrame,
  FrameError,
  largestCall,
} from "../../protocol/frames";
import type { Value } from "../../protocol/values";
import { type Log, runAlone } from "../ground/log";
import type { CallQueue } from "./CallQueue";

/** An error in place of an answer: the service cannot handle the call. Server functions refuse in their answers. */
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
  /** When a guest's token ends. Removed after he was told to renew it. */
  tokenEnds?: number | undefined;
}

type Language = "zh_CN" | "en_US";

export function languageOf(lcid: Value | undefined): Language {
  return lcid === "zh_CN" ? "zh_CN" : "en_US";
}

/** Encodes a frame. A frame for many connections is encoded only once. */
export function frameBytes(frame: EventFrame | AnswerFrame): Buffer {
  // Many times faster than the encoder for browsers.
  return Buffer.from(encodeFrame(frame, (bytes) => Buffer.from(bytes).toString("base64")));
}

type Answerer = (call: CallFrame) => Value | Promise<Value>;

/** In bytes, and in frames. A page that has more unread data is cut off. It can come back and ask for the rest. */
const largestBacklog = 64_000_000;
const mostFrames = 30_000;

/**
 * The socket gets at most so many frames at a time. The others wait here: in the socket, each takes 400 bytes more, and
 * scripts could fill the memory with tiny ones.
 */
const mostAtOnce = 100;

/** In bytes. The next calls of a page that has more unread data wait: their answers would fill the memory. */
const mostUnread = 1_000_000;

/** The calls of a connection that may wait here. Further ones stay with the sender. */
const mostWaitingCalls = 20;

/** In characters: the longest call before the sign-in. */
const largestStrangersCall = 16_384;

/** In bytes: the longest unfinished call of a stranger. Valid ones come in one or two pieces of at most 64 KB. */
const largestBeginning = 130_000;

/** One page of the app. Its calls are handled one after another, and each gets exactly one answer. */
export class Connection {
  identity: Identity | undefined;
  device = "";
  /** The page's own id: tells a page that reconnects from the user's other pages. */
  page = "";
  /** The app's language, as far as it is known. */
  language: Language = "en_US";
  /** The user for whom the chat is open. */
  chatUid: string | undefined;

  /** When the last call came, by `performance.now()`. */
  heard = performance.now();

  private framesInSocket = 0;
  /** Frames that wait for the socket. Most are shared with other connections, and take no memory of their own. */
  private readonly waitingFrames: Buffer[] = [];
  /** The size of both together. */
  private unreadBytes = 0;
  /** The code with which the socket closes when all waiting frames are in it. */
  private closing: number | undefined;
  private unansweredPings = 0;
  private unfinished = 0;
  private readonly waitingCalls: Buffer[] = [];
  private answering: Promise<void> | undefined;
  /** During a call, events wait here, so that the answer is sent first. */
  private waitingEvents: Buffer[] | undefined;
  /** Continues with the calls when less data is unread, or the socket is closed. */
  private goOn: (() => void) | undefined;

  constructor(
    private readonly socket: WebSocket,
    /** The caller's network, by which limits count. */
    readonly address: string,
    private readonly queue: CallQueue,
    private readonly answer: Answerer,
    private readonly log: Log,
  ) {
    socket.on("message", (data, isBinary) => {
      this.heard = performance.now();
      this.unfinished = 0;
      // Texts arrive as one buffer.
      this.waitingCalls.push(isBinary ? Buffer.alloc(0) : (data as Buffer));
      if (this.hasTooMuchWaiting) socket.pause();
      this.answering ??= this.answerAll();
    });
    socket.on("pong", () => {
      this.unansweredPings = 0;
    });
    socket.on("close", () => this.goOn?.());
    socket.on("error", (error) => log(`connection: ${error.message}`, address));
  }

  /** Calls `end` after all earlier calls are answered: otherwise a waiting join would leave a seat behind for ever. */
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

  end(): void {
    this.socket.terminate();
  }

  /** What waits for the page is still sent first. From now on, nothing else is. */
  close(code: number): void {
    // A call in progress gets no answer any more, and the app asks again.
    for (const event of this.waitingEvents?.splice(0) ?? []) this.write(event);
    this.closing = code;
    if (this.waitingFrames.length === 0) this.socket.close(code);
  }

  /** Counts all received bytes. Strangers could fill the memory with unfinished calls. */
  receive(bytes: number, isStranger: boolean): void {
    this.unfinished += bytes;
    if (isStranger && this.unfinished > largestBeginning) this.end();
  }

  /** Two unanswered pings count as a lost connection. */
  ping(): void {
    if (this.unansweredPings >= 2) this.end();
    else if (this.isOpen) this.socket.ping();
    this.unansweredPings += 1;
  }

  private write(frame: Buffer): void {
    if (!this.isOpen || this.closing) return;
    this.unreadBytes += frame.length;
    if (this.unreadBytes > largestBacklog || this.waitingFrames.length >= mostFrames) this.end();
    else if (this.waitingFrames.length > 0 || this.framesInSocket >= mostAtOnce) this.waitingFrames.push(frame);
    else this.pass(frame);
  }

  private pass(frame: Buffer): void {
    this.framesInSocket += 1;
    this.socket.send(frame, { binary: false }, () => {
      this.framesInSocket -= 1;
      this.unreadBytes -= frame.length;
      if (!this.hasTooMuchUnread) this.goOn?.();
      if (this.framesInSocket === 0 && this.waitingFrames.length > 0) void this.passNext();
    });
  }

  private async passNext(): Promise<void> {
    // In a line of their own: when a whole class comes back, its next calls do not wait for all that everybody has missed.
    await this.queue.turn(`${this.address} frames`);
    if (!this.isOpen) return;
    for (const frame of this.waitingFrames.splice(0, mostAtOnce)) this.pass(frame);
    if (this.closing && this.waitingFrames.length === 0) this.socket.close(this.closing);
  }

  private get hasTooMuchUnread(): boolean {
    return this.isOpen && this.unreadBytes > mostUnread;
  }

  private get hasTooMuchWaiting(): boolean {
    // A script can send thousands of tiny ones in one piece. Their sizes are not added up again for each of them.
    if (this.waitingCalls.length >= mostWaitingCalls) return true;
    return this.waitingCalls.reduce((sum, { length }) => sum + length, 0) > largestCall;
  }

  private async answerAll(): Promise<void> {
    for (let call = this.waitingCalls.shift(); call !== undefined; call = this.waitingCalls.shift()) {
      await this.queue.turn(this.address);
      // Without a sign-in there is no seat to leave, and a script could reconnect with more calls again and again.
      if (!this.isOpen && !this.identity) this.waitingCalls.length = 0;
      else await this.handle(call);
      if (this.socket.isPaused && !this.hasTooMuchWaiting) this.socket.resume();
      if (this.hasTooMuchUnread) {
        await new Promise<void>((resolve) => {
          this.goOn = resolve;
        });
      }
      // New calls of other connections come before the next one from here.
      if (this.waitingCalls.length > 0) await setImmediate();
    }
    this.answering = undefined;
  }

  private async handle(received: Buffer): Promise<void> {
    this.waitingEvents = [];
    const answer = await this.answerTo(String(received));
    if (answer) this.write(answer);
    const events = this.waitingEvents;
    this.waitingEvents = undefined;
    for (const event of events) this.write(event);
  }

  private async answerTo(text: string): Promise<Buffer | undefined> {
    let id: number | undefined;
    try {
      if (text.length > (this.identity ? largestCall : largestStrangersCall)) {
        id = idAtStart(text);
        throw new CallError("too large", "This call is too long");
      }
      const call = decodeCall(text);
      id = call.id;
      return frameBytes({ id, r: await this.answer(call) });
    } catch (error) {
      const isKnown = error instanceof CallError || error instanceof FrameError;
      this.log(`call refused: ${isKnown ? error.message : (error as Error).stack}`, this.address);
      if (id === undefined) return undefined;
      const { code, message } = error instanceof CallError ? error : new CallError("failed", "The service failed");
      return frameBytes({ id, e: { code, message } });
    }
  }
}

/** The id of a call that is too long to be parsed. Pages write it first. */
function idAtStart(text: string): number | undefined {
  const [, id] = /^\{"id":(\d{1,15}),/.exec(text) ?? [];
  return id === undefined ? undefined : Number(id);
}
