import { MissingMethodError, PlatformError } from "../../app/platform/channels/Host";
import { decodeAnswerOrEvent, type EventFrame, encodeFrame, largestCall } from "../../protocol/frames";
import type { Value } from "../../protocol/values";

interface Waiting {
  channel: string;
  method: string;
  resolve: (reply: Value) => void;
  reject: (error: Error) => void;
  timer: ReturnType<typeof setTimeout>;
}

const openWithin = 10_000;

/** One WebSocket to the service. Each call gets its answer, or fails when the connection breaks. */
export class ServiceSocket {
  private readonly waiting = new Map<number, Waiting>();
  private calls = 0;
  isOpen = true;

  private constructor(
    private readonly socket: WebSocket,
    private readonly onEvent: (event: EventFrame) => void,
    private readonly onLost: () => void,
  ) {
    socket.onmessage = ({ data }) => this.receive(String(data));
    socket.onclose = () => this.drop();
  }

  static open(address: string, onEvent: (event: EventFrame) => void, onLost: () => void): Promise<ServiceSocket> {
    return new Promise((resolve, reject) => {
      const socket = new WebSocket(address);
      const fail = () => {
        clearTimeout(timer);
        socket.onopen = null;
        socket.onclose = null;
        socket.close();
        reject(new PlatformError("lost", "The service cannot be reached"));
      };
      const timer = setTimeout(fail, openWithin);
      socket.onclose = fail;
      socket.onopen = () => {
        clearTimeout(timer);
        resolve(new ServiceSocket(socket, onEvent, onLost));
      };
    });
  }

  /** If there is no answer in time, the connection is closed and the call fails. */
  call(channel: string, method: string, args: Value, answerWithin = 15_000): Promise<Value> {
    return new Promise((resolve, reject) => {
      if (!this.isOpen) throw lost();
      this.calls += 1;
      const id = this.calls;
      const frame = encodeFrame({ id, ch: channel, m: method, a: args });
      if (frame.length > largestCall) throw new PlatformError("too large", `"${method}" carries too much`);
      const timer = setTimeout(() => this.drop(), answerWithin);
      this.waiting.set(id, { channel, method, resolve, reject, timer });
      this.socket.send(frame);
    });
  }

  /** Closes the connection from this side: the browser may take long to notice that the service is gone. */
  drop(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.socket.onmessage = null;
    this.socket.close();
    for (const { reject, timer } of this.waiting.values()) {
      clearTimeout(timer);
      reject(lost());
    }
    this.waiting.clear();
    this.onLost();
  }

  private receive(text: string): void {
    let frame: ReturnType<typeof decodeAnswerOrEvent>;
    try {
      frame = decodeAnswerOrEvent(text);
    } catch (error) {
      console.error("The service sent something unreadable:", error);
      return;
    }
    if (!("id" in frame)) {
      this.onEvent(frame);
      return;
    }
    const call = this.waiting.get(frame.id);
    if (!call) return;
    this.waiting.delete(frame.id);
    clearTimeout(call.timer);
    if ("r" in frame) call.resolve(frame.r);
    else if (frame.e.code === "missing") call.reject(new MissingMethodError(call.channel, call.method));
    else call.reject(new PlatformError(frame.e.code, frame.e.message));
  }
}

function lost(): PlatformError {
  return new PlatformError("lost", "The connection to the service is lost");
}
