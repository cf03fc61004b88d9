import { isScreenUid } from "../../../protocol/uids";
import type { Value } from "../../../protocol/values";
import { PeerLink } from "./PeerLink";
import { readSignal } from "./Signal";
import type { Outgoing, Surroundings, Way } from "./Way";

/**
 * The offers that another member may send in a minute. Each can begin a connection, and a browser can have only some
 * hundreds: a script could use them up, and nobody else would be heard.
 */
const mostOffers = 30;

/** From browser to browser: one connection to each other member. */
export class PeerWay implements Way {
  readonly connections = new Map<string, PeerLink>();
  /** When each other member's last offers came. */
  private readonly offers = new Map<string, number[]>();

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
    else if (!("sdp" in signal) || signal.sdp.type === "answer" || this.mayOffer(from)) {
      this.connect(from)?.receive(signal);
    }
  }

  private mayOffer(from: string): boolean {
    const now = performance.now();
    const last = this.offers.get(from)?.filter((at) => at > now - 60_000) ?? [];
    const isAllowed = last.length < mostOffers;
    this.offers.set(from, isAllowed ? [...last, now] : last);
    return isAllowed;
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
