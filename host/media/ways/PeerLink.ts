import { newId } from "../../../app/platform/newId";
import { isScreenUid } from "../../../protocol/uids";
import type { MemberConnection } from "../reports/connectionStats";
import { beginFast, firstScreenLimit, giveTrack, ignoreClosed, limitSender } from "../sendLimits";
import { closeLater } from "./closeLater";
import type { Signal } from "./Signal";
import type { Outgoing, Surroundings } from "./Way";

const patience = { disconnected: 3_000, connecting: 10_000 };

/** How a screen starts on a new connection, in milliseconds. An earlier frame would get lost. */
const screenSteps = [
  { after: 30, isSmall: true },
  { after: 180, isSmall: false },
];

/**
 * The connection between one of the user's streams and another member's. It has both directions from the start, so
 * devices can be turned on and off without renegotiation.
 */
export class PeerLink implements MemberConnection {
  /** The id of the newest connection. Both sides know it. */
  gen = "";
  private peer: RTCPeerConnection | undefined;
  /**
   * The connection whose tracks are shown. It stays until a newer one is connected: otherwise the last frame would turn
   * black.
   */
  private shown: RTCPeerConnection | undefined;
  private offeredBack = false;
  private toldWish = false;
  private otherWish = false;
  private isScreenSmall = true;
  private repair: { timer: ReturnType<typeof setTimeout>; renews: boolean } | undefined;
  private lastStep: Promise<void> = Promise.resolve();
  private closed = false;

  constructor(
    private readonly own: string,
    private readonly other: string,
    private readonly outgoing: () => Outgoing,
    private readonly room: Surroundings,
  ) {}

  /** Offers a new connection that replaces any older one. */
  offer(back = false): void {
    this.step(async () => {
      const peer = this.renew(newId());
      const kinds = isScreenUid(this.own) || isScreenUid(this.other) ? ["video"] : ["audio", "video"];
      for (const kind of kinds) peer.addTransceiver(kind, { direction: "sendrecv" });
      this.takeTracks(peer);
      await this.describe(peer, back);
    });
  }

  receive(signal: Signal): void {
    this.step(async () => {
      if ("sdp" in signal) await this.takeDescription(signal);
      else if ("candidate" in signal) {
        if (signal.gen === this.gen) await this.peer?.addIceCandidate(signal.candidate);
      } else if (signal.gen === this.gen) {
        this.takeWish(signal.wish);
        if (signal.back) this.sendWish();
        // The other side still uses a connection that this side has dropped.
      } else if (signal.back) this.offer();
    });
  }

  /** Call this when the other's video may have been shown or hidden here. */
  tellWish(): void {
    if (this.peer && this.toldWish !== this.room.shows(this.other)) this.sendWish();
  }

  /** Call this when the outgoing tracks or their limit have changed. */
  sendTracks(): void {
    const { audio, video, limit } = this.outgoingNow();
    const transceivers = [...new Set([this.peer, this.shown])].flatMap((peer) => peer?.getTransceivers() ?? []);
    for (const { sender, receiver } of transceivers) {
      const track = receiver.track.kind === "audio" ? audio : this.otherWish ? video : null;
      giveTrack(sender, track).catch(ignoreClosed);
      if (track?.kind === "video") limitSender(sender, track, limit).catch(ignoreClosed);
    }
  }

  /** Signals were lost for a while, so this side's wish is sent again. */
  returned(): void {
    if (this.isAgreed) this.sendWish(true);
    else this.offer(true);
  }

  get isConnected(): boolean {
    return this.peer?.connectionState === "connected";
  }

  /**
   * Connected, and no offer is pending. A lost offer would stay pending for ever, and block the other side's offers.
   */
  private get isAgreed(): boolean {
    return this.isConnected && this.peer?.signalingState === "stable";
  }

  async stats(): Promise<RTCStatsReport> {
    return (await this.peer?.getStats()) ?? new Map();
  }

  close(): void {
    this.closed = true;
    this.stopRepair();
    this.peer?.close();
    this.shown?.close();
  }

  /** One step after the other: signals must be handled in order. */
  private step(step: () => Promise<void>): void {
    this.lastStep = this.lastStep.then(async () => {
      try {
        if (!this.closed) await step();
      } catch (error) {
        if (!this.closed) console.error(`The connection with ${this.other} took no notice of a signal:`, error);
      }
    });
  }

  private renew(gen: string): RTCPeerConnection {
    if (this.peer !== this.shown) this.peer?.close();
    this.gen = gen;
    this.isScreenSmall = true;
    const peer = new RTCPeerConnection({ iceServers: this.room.iceServers(), bundlePolicy: "max-bundle" });
    this.peer = peer;
    peer.onicecandidate = ({ candidate }) => {
      if (candidate) this.send({ gen, candidate: candidate.toJSON() });
    };
    peer.onconnectionstatechange = () => this.watch(peer);
    return peer;
  }

  private async describe(peer: RTCPeerConnection, back = false): Promise<void> {
    await peer.setLocalDescription();
    if (peer.localDescription?.type === "offer") this.offeredBack = back;
    this.sendDescription(peer, back);
    this.renewIn(patience.connecting);
  }

  private sendDescription({ localDescription }: RTCPeerConnection, back: boolean): void {
    const { type, sdp } = localDescription as { type: "offer" | "answer"; sdp: string };
    this.toldWish = this.room.shows(this.other);
    this.send({ gen: this.gen, sdp: { type, sdp }, wish: this.toldWish, back });
  }

  private async takeDescription({ gen, sdp, wish, back }: Extract<Signal, { sdp: unknown }>): Promise<void> {
    const offering = this.peer?.signalingState === "have-local-offer";
    if (sdp.type === "answer") {
      if (!offering || gen !== this.gen) return;
      await this.peer?.setRemoteDescription(this.readied(sdp));
      this.takeWish(wish);
      return;
    }
    if (offering && !this.yields(back)) {
      // The other side was offline too, and may have missed the offer that wins.
      if (back && this.peer) this.sendDescription(this.peer, back);
      return;
    }
    // The other side tries to repair a connection that is closed here.
    if (gen === this.gen && this.peer?.signalingState === "closed") return this.offer(true);
    const known = gen === this.gen ? this.peer : undefined;
    const peer = known ?? this.renew(gen);
    await peer.setRemoteDescription(this.readied(sdp));
    for (const transceiver of peer.getTransceivers()) transceiver.direction = "sendrecv";
    this.takeWish(wish);
    if (!known) this.takeTracks(peer);
    await this.describe(peer);
  }

  private readied(description: RTCSessionDescriptionInit): RTCSessionDescriptionInit {
    return isScreenUid(this.own) ? beginFast(description) : description;
  }

  private takeWish(wish: boolean): void {
    this.otherWish = wish;
    this.sendTracks();
  }

  /** If both sides send an offer at once, both keep the same one. */
  private yields(back: boolean): boolean {
    return back === this.offeredBack ? BigInt(this.own) < BigInt(this.other) : back;
  }

  private takeTracks(peer: RTCPeerConnection): void {
    this.sendTracks();
    if (!this.shown) this.show(peer);
  }

  private show(peer: RTCPeerConnection): void {
    const former = this.shown;
    this.shown = peer;
    const tracks = peer.getTransceivers().map(({ receiver }) => receiver.track);
    this.room.received(this.other, Object.fromEntries(tracks.map((track) => [track.kind, track])));
    closeLater(former);
  }

  private send(signal: Signal): void {
    this.room.signal(signal, this.other);
  }

  private sendWish(back = false): void {
    this.toldWish = this.room.shows(this.other);
    this.send({ gen: this.gen, wish: this.toldWish, back });
  }

  private watch(peer: RTCPeerConnection): void {
    if (peer !== this.peer) return;
    if (peer.connectionState === "connected") {
      if (this.isAgreed) this.stopRepair();
      if (peer !== this.shown) this.show(peer);
      if (isScreenUid(this.own) && this.isScreenSmall) this.beginScreen(peer);
      return;
    }
    // A new offer is already pending.
    if (this.repair?.renews) return;
    if (peer.connectionState === "failed") this.restart();
    else if (peer.connectionState === "disconnected") {
      this.stopRepair();
      this.repair = { timer: setTimeout(() => this.restart(), patience.disconnected), renews: false };
    }
  }

  private outgoingNow(): Outgoing {
    const { limit, ...tracks } = this.outgoing();
    return { ...tracks, limit: isScreenUid(this.own) && this.isScreenSmall ? firstScreenLimit : limit };
  }

  /** A screen starts small, so that late members see it soon, and then gets its full size. */
  private beginScreen(peer: RTCPeerConnection): void {
    for (const { after, isSmall } of screenSteps)
      setTimeout(() => {
        if (peer !== this.peer || this.closed) return;
        this.isScreenSmall = isSmall;
        this.sendScreen(peer).catch(ignoreClosed);
      }, after);
  }

  /** A still screen gives one frame per second, and one more whenever a sender gets its track again. */
  private async sendScreen(peer: RTCPeerConnection): Promise<void> {
    const { video, limit } = this.outgoingNow();
    for (const sender of peer.getSenders()) {
      if (!video || sender.track !== video) continue;
      await limitSender(sender, video, limit);
      await giveTrack(sender, null);
    }
    this.sendTracks();
  }

  /** Looks for another network path between the same two browsers. */
  private restart(): void {
    this.stopRepair();
    // Without signals nothing can be repaired; `returned` does it later.
    if (!this.room.online()) return;
    // If both sides restart at once, one withdraws its offer, and its browser then shows nothing.
    if (BigInt(this.own) < BigInt(this.other)) {
      this.renewIn(patience.connecting);
      return;
    }
    this.step(async () => {
      if (this.peer?.signalingState !== "stable") return;
      this.peer.restartIce();
      await this.describe(this.peer);
    });
  }

  private renewIn(time: number): void {
    this.stopRepair();
    const renew = () => {
      this.stopRepair();
      if (!this.isAgreed && this.room.online()) this.offer();
    };
    this.repair = { timer: setTimeout(renew, time), renews: true };
  }

  private stopRepair(): void {
    clearTimeout(this.repair?.timer);
    this.repair = undefined;
  }
}
