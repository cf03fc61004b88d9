import { readTotals } from "../../reports/connectionStats";
import { closeLater } from "../closeLater";
import type { Tracks } from "../Way";
import { ServerLink } from "./ServerLink";

/**
 * How many reports about a video are ignored. A new video counts from zero. After a break, also one of the sender's
 * line, its missing packets are requested again and again for some eight seconds.
 */
const ignoredReports = { new: 1, broken: 5 };
/** In seconds. On a line that is full, packets wait longer than this. */
const longRoundTrip = 0.3;

/** Receives the sound and video of all others. The service says who is in which place. */
export class DownLink extends ServerLink {
  private places: Readonly<Record<string, string>> = {};
  /** The connection whose tracks the room uses. */
  private shown: RTCPeerConnection | undefined;
  /** By place: what the last report about its video said, and how many of the next ones are ignored. */
  private before = new Map<string, { packets: number; missing: number; toIgnore: number }>();
  /** How many reports in a row showed a full line and no video packets. */
  private starvedReports = 0;
  private given = new Map<string, Tracks>();

  takeOffer(name: string, sdp: string): void {
    this.step(async () => {
      if (name !== this.name) return;
      const peer = this.peer ?? this.newPeer();
      this.shown ??= peer;
      // The server then begins the handshake as soon as it can. It ignores a browser that begins earlier, which then
      // waits for two more round trips.
      await peer.setRemoteDescription({ type: "offer", sdp: sdp.replaceAll("a=setup:actpass", "a=setup:active") });
      await peer.setLocalDescription();
      this.say({ down: name, sdp: peer.localDescription?.sdp ?? "" });
    });
  }

  takePlaces(name: string, places: Readonly<Record<string, string>>): void {
    this.step(async () => {
      if (name !== this.name) return;
      this.places = places;
      if (this.peer === this.shown) this.give();
    });
  }

  /**
   * The share of video packets that were missing at first, since the last look. Most arrive when requested again. Called
   * every two seconds.
   */
  async missingSinceLast(): Promise<number> {
    const { before } = this;
    this.before = new Map();
    const all = { came: 0, missing: 0 };
    let hasVideo = false;
    const report = await this.stats();
    for (const entry of report.values()) {
      const { type, kind, mid, packetsReceived: packets = 0, nackCount: missing = 0 } = entry;
      if (type !== "inbound-rtp" || kind !== "video") continue;
      const last = before.get(mid) ?? { packets: 0, missing: 0, toIgnore: ignoredReports.new };
      const came = packets - last.packets;
      hasVideo ||= came > 0;
      const afterBreak = packets > 0 ? ignoredReports.broken : ignoredReports.new;
      this.before.set(mid, { packets, missing, toIgnore: came > 0 ? Math.max(0, last.toIgnore - 1) : afterBreak });
      if (came <= 0 || last.toIgnore > 0) continue;
      all.came += came;
      all.missing += missing - last.missing;
    }
    // Voices can fill a very slow line. Their small packets still fit into its queue when those of a video do not.
    const isStarved = !hasVideo && this.awaits("video") && readTotals(report).roundTrip > longRoundTrip;
    this.starvedReports = isStarved ? this.starvedReports + 1 : 0;
    if (this.starvedReports > 1) return 1;
    return all.came > 0 ? all.missing / all.came : 0;
  }

  /** The member whose media are in this place. */
  ownerOf(mid: string): string | undefined {
    return this.places[mid];
  }

  forget(other: string): void {
    this.given.delete(other);
  }

  override close(): void {
    super.close();
    this.shown?.close();
  }

  protected open(): void {
    if (this.peer !== this.shown) this.peer?.close();
    this.peer = undefined;
    this.places = {};
    this.say({ down: this.name });
  }

  protected get isAwaited(): boolean {
    return this.awaits("audio") || this.awaits("video");
  }

  private awaits(kind: "audio" | "video"): boolean {
    const { others, shows } = this.room;
    return Object.values(this.places).some(
      (owner) => others.get(owner)?.sends[kind] && (kind === "audio" || shows(owner)),
    );
  }

  protected connected(peer: RTCPeerConnection): void {
    const former = this.shown;
    if (peer === former) return;
    this.shown = peer;
    this.give();
    closeLater(former);
  }

  private give(): void {
    const owned = new Map<string, Tracks>();
    for (const { mid, receiver } of this.shown?.getTransceivers() ?? []) {
      const owner = this.ownerOf(mid ?? "");
      if (owner) owned.set(owner, { ...owned.get(owner), [receiver.track.kind]: receiver.track });
    }
    // Members who have lost a place come first.
    for (const other of new Set([...this.given.keys(), ...owned.keys()])) {
      const [before = {}, now = {}] = [this.given.get(other), owned.get(other)];
      if (before.audio !== now.audio || before.video !== now.video) this.room.received(other, now);
    }
    this.given = owned;
  }
}
