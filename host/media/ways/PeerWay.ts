import { isScreenUid } from "../../../protocol/uids";
import type { Value } from "../../../protocol/values";
import { PeerLink } from "./PeerLink";
import { readSignal } from "./Signal";
import type { Outgoing, Surroundings, Way } from "./Way";

/** From browser to browser: one connection to each other member. */
export class PeerWay implements Way {
  readonly reaches = new Map<string, PeerLink>();

  constructor(
    private readonly own: string,
    private readonly outgoing: () => Outgoing,
    private readonly room: Surroundings,
  ) {}

  begin(others: readonly string[]): void {
    for (const other of others) this.connect(other)?.offer();
  }

  forget(other: string): void {
    this.reaches.get(other)?.close();
    this.reaches.delete(other);
  }

  receive(from: string, data: Value | undefined): void {
    const signal = readSignal(data);
    if (signal && this.room.others.has(from)) this.connect(from)?.receive(signal);
    else console.error(`A signal from ${from} made no sense`);
  }

  sendTracks(): void {
    for (const link of this.reaches.values()) link.sendTracks();
  }

  tellWish(other: string): void {
    this.reaches.get(other)?.tellWish();
  }

  returned(): void {
    for (const other of this.room.others.keys()) this.connect(other)?.returned();
  }

  close(): void {
    for (const link of this.reaches.values()) link.close();
    this.reaches.clear();
  }

  /** Two screens need no connection. */
  private connect(other: string): PeerLink | undefined {
    if (isScreenUid(this.own) && isScreenUid(other)) return undefined;
    let link = this.reaches.get(other);
    if (!link) {
      link = new PeerLink(this.own, other, this.outgoing, this.room);
      this.reaches.set(other, link);
    }
    return link;
  }
}
