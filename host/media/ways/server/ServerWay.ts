import { type FromMediaServer, PictureSize } from "../../../../protocol/mediaServer";
import { isScreenUid } from "../../../../protocol/uids";
import type { Value } from "../../../../protocol/values";
import { type MemberConnection, readTotals } from "../../reports/connectionStats";
import type { Outgoing, Surroundings, Way } from "../Way";
import { DownLink } from "./DownLink";
import { PoorLine } from "./PoorLine";
import { UpLink } from "./UpLink";

/** In milliseconds. */
const lookInterval = 2_000;
const longestSilence = 2_000;

type StatsOf = (other: string) => RTCStatsReport;

/**
 * Through a media server: one connection to send and one to receive everybody. The service decides whose sound and
 * video arrive.
 */
export class ServerWay implements Way {
  private readonly up: UpLink;
  /** A screen only sends. */
  private readonly down: DownLink | undefined;
  private readonly members = new Map<string, MemberConnection>();
  private readonly line = new PoorLine();
  private readonly looking: ReturnType<typeof setInterval>;
  private toldWishes = "";
  private isBehind = false;
  private reading: Promise<StatsOf> | undefined;

  constructor(
    own: string,
    outgoing: () => Outgoing,
    private readonly room: Surroundings,
  ) {
    this.up = new UpLink(own, outgoing, room);
    this.down = isScreenUid(own) ? undefined : new DownLink(room);
    this.looking = setInterval(() => this.lookAtLine(), lookInterval);
  }

  get connections(): ReadonlyMap<string, MemberConnection> {
    const { down } = this;
    for (const other of this.room.others.keys()) {
      if (!down || this.members.has(other)) continue;
      this.members.set(other, this.connectionTo(other, down));
    }
    return this.members;
  }

  begin(_: readonly string[], down?: string): void {
    this.up.begin();
    this.down?.begin(down);
    this.tellWishes();
  }

  forget(other: string): void {
    this.members.delete(other);
    this.down?.forget(other);
  }

  receive(_: string, data: Value | undefined): void {
    const signal = data as unknown as FromMediaServer;
    if ("isSeen" in signal) this.up.see(signal.isSeen);
    else if ("lost" in signal) this[signal.lost]?.lose();
    else if ("up" in signal) this.up.takeAnswer(signal.up, signal.sdp);
    else if ("sdp" in signal) this.down?.takeOffer(signal.down, signal.sdp);
    else this.down?.takePlaces(signal.down, signal.places);
  }

  sendTracks(): void {
    this.up.sendTracks();
  }

  /** Called for all members at once when the user turns a page of the grid, so the wishes are sent together. */
  tellWish(): void {
    if (this.isBehind) return;
    this.isBehind = true;
    queueMicrotask(() => {
      this.isBehind = false;
      if (this.wishes.join() !== this.toldWishes) this.tellWishes();
    });
  }

  returned(down?: string): void {
    if (down) this.begin([], down);
    else {
      for (const link of [this.up, this.down]) link?.returned();
      this.tellWishes();
    }
  }

  close(): void {
    clearInterval(this.looking);
    // After a restart of the service another way may follow.
    if (this.line.size === PictureSize.none) this.room.holdBackVideos(false);
    this.up.close();
    this.down?.close();
  }

  private get wishes(): string[] {
    return [...this.room.others.keys()].filter((other) => this.room.shows(other));
  }

  private tellWishes(): void {
    const { wishes } = this;
    this.toldWishes = wishes.join();
    this.room.signal({ wishes, size: this.line.size });
  }

  private async lookAtLine(): Promise<void> {
    const { size } = this.line;
    const missing = (await this.down?.missingSinceLast()) ?? 0;
    this.line.look(missing, performance.now(), this.wishes.some(isScreenUid));
    if (this.line.size === size) return;
    this.tellWishes();
    if (size === PictureSize.none) this.room.holdBackVideos(false);
    else if (this.line.size === PictureSize.none) this.room.holdBackVideos(true);
  }

  /**
   * The server does not report a lost member. But a voice that is on always sends packets, and so does a video that is
   * wanted.
   */
  private connectionTo(other: string, down: DownLink): MemberConnection {
    const { room, line, up } = this;
    let packets = 0;
    let cameAt = performance.now();
    return {
      get isConnected() {
        const { audio = false, video = false } = room.others.get(other)?.sends ?? {};
        const isAwaited = audio || (video && line.size !== PictureSize.none && room.shows(other));
        return this.fault === "other" && !(isAwaited && performance.now() - cameAt > longestSilence);
      },
      get fault() {
        return up.isConnected && down.isConnected ? "other" : "own";
      },
      stats: async () => {
        const report = (await this.read(down))(other);
        const now = readTotals(report).packets;
        // A new connection counts from zero.
        if (now > packets) cameAt = performance.now();
        packets = now;
        return report;
      },
    };
  }

  /** Calls at the same moment share one reading. */
  private read(down: DownLink): Promise<StatsOf> {
    this.reading ??= this.readAll(down).finally(() => {
      this.reading = undefined;
    });
    return this.reading;
  }

  /**
   * What a member sends is counted in that member's places. The loss of our packets and the round trip are the same for
   * all.
   */
  private async readAll(down: DownLink): Promise<StatsOf> {
    const [sent, received] = await Promise.all([this.up.stats(), down.stats()]);
    const shared = [...sent].filter(([, { type }]) => type === "remote-inbound-rtp");
    const owned = new Map<string, [string, RTCStats][]>();
    for (const entry of received) {
      const [, { type, mid }] = entry;
      const owner = type === "inbound-rtp" ? down.ownerOf(mid) : undefined;
      if (type === "candidate-pair") shared.push(entry);
      else if (owner) owned.set(owner, [...(owned.get(owner) ?? []), entry]);
    }
    return (other) => new Map([...shared, ...(owned.get(other) ?? [])]);
  }
}
