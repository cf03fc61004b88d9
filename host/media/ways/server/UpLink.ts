import { isScreenUid } from "../../../../protocol/uids";
import { beginFast, giveTrack, ignoreClosed, limitSender, spareSilence } from "../../sendLimits";
import type { Outgoing, Surroundings } from "../Way";
import { ServerLink } from "./ServerLink";

/**
 * Sends one of the user's streams to the media server, once for all members. Video is sent in two sizes: slow lines get
 * the smaller one.
 */
export class UpLink extends ServerLink {
  private isSeen = false;
  private isMending = false;

  constructor(
    private readonly own: string,
    private readonly outgoing: () => Outgoing,
    room: Surroundings,
  ) {
    super(room);
  }

  /** Whether any member sees the user's video. */
  see(isSeen: boolean): void {
    this.isSeen = isSeen;
    this.sendTracks();
  }

  sendTracks(): void {
    const { audio, video, limit } = this.outgoing();
    for (const { sender, receiver } of this.peer?.getTransceivers() ?? []) {
      const track = receiver.track.kind === "audio" ? audio : this.isSeen ? video : null;
      giveTrack(sender, track).catch(ignoreClosed);
      if (track?.kind === "video") limitSender(sender, track, limit).catch(ignoreClosed);
    }
  }

  takeAnswer(name: string, sdp: string): void {
    this.step(async () => {
      if (name !== this.name || this.peer?.signalingState !== "have-local-offer") return;
      const answer = spareSilence({ type: "answer", sdp });
      await this.peer.setRemoteDescription(isScreenUid(this.own) ? beginFast(answer) : answer);
    });
  }

  protected open(): void {
    this.peer?.close();
    const peer = this.newPeer();
    // The server identifies the tracks by this order.
    peer.addTransceiver("audio", { direction: "sendonly" });
    peer.addTransceiver("video", { direction: "sendonly", sendEncodings: this.sizes });
    this.isMending = false;
    this.sendTracks();
    this.offer(peer);
  }

  private get sizes() {
    // Each frame builds on the previous one. With more layers, the server skips frames of higher layers when a member
    // starts to watch, who would then wait three seconds for the next key frame.
    const scalabilityMode = "L1T1";
    const whole = { rid: "h", scalabilityMode };
    // Firefox adds a layer to a video in several sizes. Members on slow lines then see no video of this user.
    if (this.room.mixesLayers() && navigator.userAgent.includes("Firefox/")) return [whole];
    return [whole, { rid: "l", scalabilityMode, scaleResolutionDownBy: 2 }];
  }

  /** The server reports on all that it receives. */
  protected get isAwaited(): boolean {
    return this.peer?.getSenders().some(({ track }) => track) ?? false;
  }

  protected connected(): void {
    // Otherwise the others would wait for the next key frame.
    if (this.isMending) this.say({ up: this.name });
    this.isMending = false;
  }

  /** Restarts ICE, as after a change of network. The others keep the places that carry this stream. */
  protected override mend(): void {
    const { peer } = this;
    if (peer?.signalingState !== "stable") {
      this.begin();
      return;
    }
    // A connection that is still up reports no change of its state.
    if (!this.isConnected) {
      this.isMending = true;
      this.beginAgainIn();
    }
    peer.restartIce();
    this.offer(peer);
  }

  private offer(peer: RTCPeerConnection): void {
    this.step(async () => {
      if (peer !== this.peer) return;
      await peer.setLocalDescription();
      this.say({ up: this.name, sdp: peer.localDescription?.sdp ?? "" });
    });
  }
}
