import { isScreenUid } from "../../../protocol/uids";
import type { Value } from "../../../protocol/values";
import { PeerLink } from "./PeerLink";
import { readSignal, type Signal } from "./Signal";
import type { Outgoing, Surroundings, Way } from "./Way";

/**
 * How many offers of another member this side answers in a minute. A script could keep the page busy with them, or make
 * it open some hundred connections, and a browser can have no more. An honest browser makes an offer every ten seconds
 * at most, and after each break of its line. If one is ignored, it makes the next one.
 */
const mostAnswered = 30;

/** From browser to browser: one connection to each other member. */
export class PeerWay implements Way {
  readonly connections = new Map<string, PeerLink>();
  /** When each other member got his last answers. */
  private readonly answered = new Map<string, number[]>();

  constructor(
    private readonly own: string,
    private readonly outgoing: () => Outgoing,
    private readonly room: Surroundings,
  ) {}

  begin(others: readonly string[]): void {
    for (const other of others) this.connect(other)?.offer();
  }

  forget(other: string): void {
    this.connections.get(other)?.close();
    this.connections.delete(other);
  }

  receive(from: string, data: Value | undefined): void {
    const signal = readSignal(data);
    if (!signal || !this.room.others.has(from)) console.error(`A signal from ${from} made no sense`);
    else if (!this.asks(from, signal) || this.mayAsk(from)) this.connect(from)?.receive(signal);
  }

  sendTracks(): void {
    for (const link of this.connections.values()) link.sendTracks();
  }

  tellWish(other: string): void {
    this.connections.get(other)?.tellWish();
  }

  returned(): void {
    for (const other of this.room.others.keys()) this.connect(other)?.returned();
  }

  close(): void {
    for (const link of this.connections.values()) link.close();
    this.connections.clear();
  }

  /** Whether this side has to answer an offer, or to make one because it does not know the connection. */
  private asks(from: string, signal: Signal): boolean {
    if ("sdp" in signal) return signal.sdp.type === "offer";
    return "back" in signal && signal.back && signal.gen !== this.connections.get(from)?.gen;
  }

  private mayAsk(from: string): boolean {
    const now = performance.now();
    const last = this.answered.get(from)?.filter((at) => at > now - 60_000) ?? [];
    const isAllowed = last.length < mostAnswered;
    this.answered.set(from, isAllowed ? [...last, now] : last);
    return isAllowed;
  }

  /** Two screens need no connection. */
  private connect(other: string): PeerLink | undefined {
    if (isScreenUid(this.own) && isScreenUid(other)) return undefined;
    let link = this.connections.get(other);
    if (!link) {
      link = new PeerLink(this.own, other, this.outgoing, this.room);
      this.connections.set(other, link);
    }
    return link;
  }
}
