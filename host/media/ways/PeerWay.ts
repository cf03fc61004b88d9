import { isScreenUid } from "../../../protocol/uids";
import type { Value } from "../../../protocol/values";
import { PeerLink } from "./PeerLink";
import { readSignal, type Signal } from "./Signal";
import type { Outgoing, Surroundings, Way } from "./Way";

/**
 * The connections that another member may begin in a minute. A browser can have only some hundreds: a script could use
 * them up, and nobody else would be heard. An honest browser tries every ten seconds, and after each break of its line.
 */
const mostBegun = 30;

/** From browser to browser: one connection to each other member. */
export class PeerWay implements Way {
  readonly connections = new Map<string, PeerLink>();
  /** When each other member began his last connections. */
  private readonly begun = new Map<string, number[]>();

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
    else if (!this.begins(from, signal) || this.mayBegin(from)) this.connect(from)?.receive(signal);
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

  /** Whether the signal makes this side open another connection. The repair of a known one does not. */
  private begins(from: string, signal: Signal): boolean {
    if (signal.gen === this.connections.get(from)?.gen) return false;
    return "sdp" in signal ? signal.sdp.type === "offer" : "back" in signal && signal.back;
  }

  private mayBegin(from: string): boolean {
    const now = performance.now();
    const last = this.begun.get(from)?.filter((at) => at > now - 60_000) ?? [];
    const isAllowed = last.length < mostBegun;
    this.begun.set(from, isAllowed ? [...last, now] : last);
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
