import type { AppSide } from "../../app/platform/channels/Host";
import { decodeCall, encodeFrame } from "../../protocol/frames";
import type { Value, ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";
import { accountChannel } from "./accountChannel";
import { Presence } from "./Presence";
import { ServiceLink } from "./ServiceLink";
import { chatChannel, requestChannel } from "./serviceChannels";

type Answer = Value | ((args: ValueMap) => Value);

/** A service for tests: it can go offline, stop answering and refuse. */
export class FakeService {
  /** The methods called so far. */
  received: string[] = [];
  lastArgs: Record<string, Value> = {};
  online = true;
  silent = false;
  /** In milliseconds. */
  delay = 1;
  answers: Record<string, Answer> = {
    hello: { epoch: "first" },
    ping: null,
    autoLoginWithParameters: { code: 0, uid: 7, signin: "secret" },
  };
  private socket: { onmessage?: (event: { data: string }) => void; onclose?: () => void } | undefined;

  /** Replaces the browser's class. */
  readonly WebSocket = (() => {
    const service = this;
    return class {
      onopen?: () => void;
      onclose?: () => void;
      onmessage?: (event: { data: string }) => void;

      constructor() {
        setTimeout(() => {
          if (service.online) {
            service.socket = this;
            this.onopen?.();
          } else this.onclose?.();
        }, 1);
      }

      send(frame: string): void {
        const { id, m, a } = decodeCall(frame);
        service.received.push(m);
        service.lastArgs[m] = a;
        if (service.silent) return;
        const answer = service.answers[m] ?? { success: true, code: 0, mResCode: 0 };
        const reply = typeof answer === "function" ? answer(a as ValueMap) : answer;
        setTimeout(() => service.online && this.onmessage?.({ data: encodeFrame({ id, r: reply }) }), service.delay);
      }

      close(): void {}
    };
  })();

  cut(): void {
    this.online = false;
    this.socket?.onclose?.();
  }

  send(n: number, d: ValueMap): void {
    this.socket?.onmessage?.({ data: encodeFrame({ n, ch: "portix_chatto_event", d }) });
  }
}

/** The service's channels as the app uses them, and the events that the app received. */
export function connectedChannels() {
  const events: [channel: string, event: unknown][] = [];
  const app = { emit: (channel: string, event: unknown) => events.push([channel, event]) } as unknown as AppSide;
  const presence = new Presence(app);
  const link = new ServiceLink("ws://service", presence);
  const channels = {
    requests: requestChannel(link, presence),
    chat: chatChannel(link, presence),
    accounts: accountChannel(link, presence),
  };
  const call = async (side: keyof typeof channels, method: string, args: ValueMap = {}) =>
    (channels[side] as ChannelSide)[method]?.(args);
  return { link, presence, events, call };
}
