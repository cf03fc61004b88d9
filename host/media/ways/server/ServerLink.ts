import { newId } from "../../../../app/platform/newId";
import { within } from "../../../../app/platform/within";
import type { ToMediaServer } from "../../../../protocol/mediaServer";
import type { Surroundings } from "../Way";

/** In milliseconds. A break of some seconds repairs itself. */
const patience = { disconnected: 3_000, connecting: 10_000, lost: 500, stats: 2_000 };
const listenInterval = 2_000;
/** After so many silent intervals a connection is repaired. */
const firstLimit = 2;

/** What the two connections with the media server have in common. */
export abstract class ServerLink {
  protected peer: RTCPeerConnection | undefined;
  /** The service knows the connection by this name. */
  protected name = "";
  private repair: ReturnType<typeof setTimeout> | undefined;
  private lastStep: Promise<void> = Promise.resolve();
  private isClosed = false;
  private readonly listening = setInterval(() => this.listen(), listenInterval);
  private counted: { peer: RTCPeerConnection; sent: number; received: number; answers: number } | undefined;
  private silence = 0;
  private silenceLimit = firstLimit;

  constructor(protected readonly room: Surroundings) {}

  /** Opens a new connection that replaces any older one. */
  begin(name = newId()): void {
    // The user can still chat and draw.
    if (!("RTCPeerConnection" in globalThis)) {
      console.error("No sound and video: this browser has no WebRTC, or it is turned off");
      return;
    }
    this.name = name;
    // Promises of a closed connection never settle.
    this.lastStep = Promise.resolve();
    this.beginAgainIn();
    this.open();
  }

  /** The server has lost the connection. */
  lose(): void {
    this.beginAgainIn(patience.lost);
  }

  /** Signals get through again. */
  returned(): void {
    if (!this.isConnected) this.begin();
  }

  get isConnected(): boolean {
    return this.peer?.connectionState === "connected";
  }

  async stats(): Promise<RTCStatsReport> {
    if (!this.peer) return new Map();
    // Firefox never answers if the connection is closed meanwhile.
    return within(patience.stats, this.peer.getStats()).catch(() => new Map());
  }

  close(): void {
    this.isClosed = true;
    clearInterval(this.listening);
    clearTimeout(this.repair);
    this.peer?.close();
  }

  protected abstract open(): void;
  /** Whether the server should be sending something now. */
  protected abstract get isAwaited(): boolean;
  /** The connection is up, for the first time or again. */
  protected abstract connected(peer: RTCPeerConnection): void;

  /** The line has been down for a while. */
  protected mend(): void {
    this.begin();
  }

  protected say(data: ToMediaServer): void {
    this.room.signal(data);
  }

  protected newPeer(): RTCPeerConnection {
    const peer = new RTCPeerConnection({ iceServers: this.room.iceServers(), bundlePolicy: "max-bundle" });
    peer.onconnectionstatechange = () => {
      if (peer === this.peer) this.watch(peer);
    };
    this.peer = peer;
    return peer;
  }

  /** One step after the other. */
  protected step(step: () => Promise<void>): void {
    this.lastStep = this.lastStep.then(async () => {
      try {
        if (!this.isClosed) await step();
      } catch (error) {
        if (!this.isClosed) console.error("The connection with the media server took no notice of a signal:", error);
      }
    });
  }

  /** Opens a new connection unless this one is up by then. While signals are lost, `returned` does it later. */
  protected beginAgainIn(time = patience.connecting): void {
    this.repairIn(time, () => this.begin());
  }

  private repairIn(time: number, repair: () => void): void {
    clearTimeout(this.repair);
    this.repair = setTimeout(() => {
      if (this.room.online()) repair();
    }, time);
  }

  /**
   * When a page gets a new address, as with a new network or a restarted router, its browser may reach the server again
   * by itself. The connection is then up, but the server still sends everything to the former address.
   */
  private async listen(): Promise<void> {
    const { peer, counted: before } = this;
    if (!peer || !this.isConnected) return;
    const now = { peer, sent: 0, received: 0, answers: 0 };
    for (const entry of (await peer.getStats()).values()) {
      if (entry.type !== "candidate-pair") continue;
      now.sent += entry.bytesSent ?? 0;
      now.received += entry.bytesReceived ?? 0;
      now.answers += entry.responsesReceived ?? 0;
    }
    this.counted = now;
    if (peer !== before?.peer) return;
    // A line that is cut brings no answers, either. It mends itself.
    const isUnheard = now.answers > before.answers && now.sent > before.sent && this.isAwaited;
    if (now.received > before.received) {
      this.silence = 0;
      this.silenceLimit = firstLimit;
    } else if (isUnheard) this.silence += 1;
    if (this.silence < this.silenceLimit || !this.isConnected || !this.room.online()) return;
    this.silence = 0;
    const isFirstTry = this.silenceLimit === firstLimit;
    // The other members may be silent because of their own lines.
    this.silenceLimit *= 2;
    if (isFirstTry) this.mend();
    else this.begin();
  }

  private watch(peer: RTCPeerConnection): void {
    if (peer.connectionState === "connected") {
      clearTimeout(this.repair);
      this.connected(peer);
    } else if (peer.connectionState === "failed") this.repairIn(0, () => this.mend());
    else if (peer.connectionState === "disconnected") this.repairIn(patience.disconnected, () => this.mend());
  }
}
