import { MissingMethodError, PlatformError } from "../app/platform/channels/Host";
import { decodeAnswerOrEvent, type EventFrame, encodeFrame, largestCall } from "../protocol/frames";
import type { Value } from "../protocol/values";

type Waiting = { channel: string; method: string; resolve: (reply: Value) => void; reject: (error: Error) => void };

/** The one WebSocket to the service. It opens with the first call. */
export class ServiceLink {
  private socket: Promise<WebSocket> | undefined;
  private readonly waiting = new Map<number, Waiting>();
  private calls = 0;

  constructor(
    private readonly address: string,
    private readonly onEvent: (event: EventFrame) => void,
  ) {}

  async call(channel: string, method: string, args: Value): Promise<Value> {
    this.calls += 1;
    const id = this.calls;
    const frame = encodeFrame({ id, ch: channel, m: method, a: args });
    if (frame.length > largestCall) throw new PlatformError("too large", `"${method}" carries too much`);
    this.socket ??= this.open();
    const socket = await this.socket;
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { channel, method, resolve, reject });
      socket.send(frame);
    });
  }

  private open(): Promise<WebSocket> {
    const socket = new WebSocket(this.address);
    socket.onmessage = ({ data }) => this.receive(String(data));
    return new Promise((resolve, reject) => {
      socket.onopen = () => resolve(socket);
      socket.onclose = () => {
        const lost = new PlatformError("lost", "The connection to the service is lost");
        reject(lost);
        this.socket = undefined;
        for (const { reject } of this.waiting.values()) reject(lost);
        this.waiting.clear();
      };
    });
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
    if ("r" in frame) call.resolve(frame.r);
    else if (frame.e.code === "missing") call.reject(new MissingMethodError(call.channel, call.method));
    else call.reject(new PlatformError(frame.e.code, frame.e.message));
  }
}
