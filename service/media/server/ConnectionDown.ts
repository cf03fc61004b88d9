import { setTimeout as pause } from "node:timers/promises";
import { isScreenUid } from "../../../protocol/uids";
import { mids } from "./ConnectionRoom";
import { JanusError } from "./JanusLink";
import { MediaConnection } from "./MediaConnection";
import { fillPlaces, newPlaces, type Place } from "./places";

/** In milliseconds. */
const times = { answer: 10_000, again: 200 };
/**
 * In microseconds. Without packets for this long, the server changes to the smaller size and asks for key frames. By
 * default it does so after 250 ms, but shared pages often have longer gaps.
 */
const screenFallback = 3_000_000;
/** A member may leave while he gets a place. The server then refuses the whole request, and it is retried. */
const mostFailures = 10;

/** The connection through which one member gets the sound and pictures of all others. */
export class ConnectionDown extends MediaConnection {
  private readonly places: Place[] = [...newPlaces("video"), ...newPlaces("audio")];
  /** How many of the places the server knows. */
  private known = 0;
  private isUp = false;
  private isBehind = false;
  private work: Promise<void> | undefined;
  private answered: ((sdp: string) => void) | undefined;

  /** Call this when other members may be wanted now. Changes during a request are handled together after it. */
  follow(): void {
    this.isBehind = true;
    this.work ??= this.catchUp().finally(() => {
      this.work = undefined;
    });
  }

  takeAnswer(name: string, sdp: string): void {
    if (name === this.name) this.answered?.(sdp);
  }

  /** A member has left, and the server has emptied his places. */
  forget(uid: string): void {
    for (const place of this.places) {
      if (place.feed === uid) place.feed = undefined;
      if (place.carried === uid) place.carried = undefined;
    }
  }

  tellPlaces(): void {
    // A browser that knows who comes next shows his first picture sooner.
    const owners = this.places.map(({ feed, carried }) => carried ?? feed);
    const places = owners.flatMap((owner, mid) => (owner === undefined ? [] : [[String(mid), owner]]));
    this.room.tell(this.uid, { down: this.name, places: Object.fromEntries(places) });
  }

  override close(): Promise<void> {
    this.answered?.("");
    return super.close();
  }

  protected override reached(isUp: boolean): void {
    this.isUp = isUp;
    this.follow();
  }

  private async catchUp(): Promise<void> {
    for (let failures = 0; this.isBehind && !this.isClosed; ) {
      this.isBehind = false;
      try {
        await this.change();
      } catch (error) {
        failures += 1;
        if (this.isClosed) return;
        // The server refuses a second "join", also if the first one failed.
        const mayRetry = this.known > 0 && failures < mostFailures && error instanceof JanusError;
        if (!mayRetry) return this.room.lose("down", this.uid, error);
        this.isBehind = true;
        await pause(times.again);
      }
    }
  }

  private async change(): Promise<void> {
    // Only an open room knows its `nobody`.
    await this.open();
    // A phone takes a while over the description of many places: the pictures and the first voices come before.
    if (this.known === 0) await this.addPlaces();
    fillPlaces(this.places, this.room.wantedBy(this.uid));
    // For each video that gets a place, the server asks for a key frame. Before the connection is up it would be lost,
    // and browsers ignore the next request for 300 ms.
    if (!this.isUp) return this.tellPlaces();
    await this.carryFeeds();
    if (this.known === this.places.length) return;
    await this.addPlaces();
    await this.carryFeeds();
  }

  private async carryFeeds(): Promise<void> {
    await this.switchPlaces();
    await this.chooseSizes();
  }

  /** New places are empty at first. */
  private async addPlaces(): Promise<void> {
    const added = this.places.slice(this.known);
    const streams = added.map(({ kind }) => ({ feed: this.room.nobody, mid: mids[kind] }));
    const join = { request: "join", ptype: "subscriber", room: this.room.name, autoupdate: false };
    await this.say({ ...(this.known === 0 ? join : { request: "subscribe" }), streams });
    this.known += added.length;
  }

  private async switchPlaces(): Promise<void> {
    const changed = this.places.slice(0, this.known).filter(({ feed, carried }) => feed !== carried);
    if (changed.length === 0) return;
    const feeds = changed.map(({ feed }) => feed);
    const streams = changed.map((place) => {
      const source = { feed: place.feed ?? this.room.nobody, mid: mids[place.kind] };
      return { sub_mid: String(this.places.indexOf(place)), ...source };
    });
    await this.say({ request: "switch", streams });
    changed.forEach((place, index) => {
      // The member may have left meanwhile.
      place.carried = place.feed === feeds[index] ? place.feed : undefined;
      place.isSmall = isScreenUid(place.carried ?? "") ? undefined : false;
    });
    this.tellPlaces();
  }

  private async chooseSizes(): Promise<void> {
    const isSmall = this.room.needsSmall(this.uid);
    const changed = this.places.filter((place) => place.kind === "video" && place.carried && place.isSmall !== isSmall);
    if (changed.length === 0) return;
    const streams = changed.map((place) => ({
      mid: String(this.places.indexOf(place)),
      substream: isSmall ? 0 : 1,
      ...(isScreenUid(place.carried ?? "") && { fallback: screenFallback }),
    }));
    await this.say({ request: "configure", streams });
    for (const place of changed) place.isSmall = isSmall;
  }

  /** Sends a request to the server. If the server answers with an offer, the browser has to answer that. */
  private async say(body: Record<string, unknown>): Promise<void> {
    const handle = await this.open();
    const { sdp } = await handle.say(body);
    if (!sdp || this.isClosed) return;
    this.room.tell(this.uid, { down: this.name, sdp });
    const answer = await this.nextAnswer();
    if (!this.isClosed) await handle.say({ request: "start" }, { type: "answer", sdp: answer });
  }

  private nextAnswer(): Promise<string> {
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => reject(new Error("The browser does not answer")), times.answer);
      this.answered = (sdp) => {
        clearTimeout(timer);
        this.answered = undefined;
        resolve(sdp);
      };
    });
  }
}
