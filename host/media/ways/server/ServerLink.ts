import { newId } from "../../../../app/platform/newId";
import type { ToMediaServer } from "../../../../protocol/mediaServer";
import type { Surroundings } from "../Way";

/** In milliseconds. A break of some seconds repairs itself. */
const patience = { disconnected: 3_000, connecting: 10_000, lost: 500 };

/** What the two connections with the media server have in common. */
export abstract class ServerLink {
  protected peer: RTCPeerConnection | undefined;
  /** The service knows the connection by this name. */
  protected name = "";
  private repair: ReturnType<typeof setTimeout> | undefined;
  private lastStep: Promise<void> = Promise.resolve();
  private isClosed = false;

  constructor(protected readonly room: Surroundings) {}

  /** Opens a new connection that replaces any older one. */
  begin(): void {
    this.name = newId();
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
  returned(isNew: boolean): void {
    if (isNew || !this.stands) this.begin();
  }

  get stands(): boolean {
    return this.peer?.connectionState === "connected";
  }

  async stats(): Promise<RTCStatsReport> {
    return (await this.peer?.getStats()) ?? new Map();
  }

  close(): void {
    this.isClosed = true;
    clearTimeout(this.repair);
    this.peer?.close();
  }

  protected abstract open(): void;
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

  private watch(peer: RTCPeerConnection): void {
    if (peer.connectionState === "connected") {
      clearTimeout(this.repair);
      this.connected(peer);
    } else if (peer.connectionState === "failed") this.repairIn(0, () => this.mend());
    else if (peer.connectionState === "disconnected") this.repairIn(patience.disconnected, () => this.mend());
  }
}
