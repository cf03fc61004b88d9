import { type FromMediaServer, PictureSize } from "../../../protocol/mediaServer";
import { isScreenUid, realUid } from "../../../protocol/uids";
import type { Value, ValueMap } from "../../../protocol/values";
import type { Log } from "../../ground/log";
import { CallError } from "../../rooms/Connection";
import type { MediaRelay, Room } from "../../rooms/Room";
import { allowedOf } from "../../rooms/streams";
import { ConnectionDown } from "./ConnectionDown";
import type { ConnectionRoom } from "./ConnectionRoom";
import { ConnectionUp } from "./ConnectionUp";
import { type JanusHandle, type JanusLink, NoPortError } from "./JanusLink";
import { readSignal } from "./readSignal";

/** Whose pictures a member wishes to see, and how large. */
interface Wishes {
  readonly uids: ReadonlySet<string>;
  readonly size: PictureSize;
}

let rooms = 0;

/** One meeting on the media server: decides who gets whose voice and picture. */
export class ServerRoom implements MediaRelay, ConnectionRoom {
  /** New each time, since the server takes a moment to close the former room. */
  readonly name: string;
  nobody = "";
  private readonly ups = new Map<string, ConnectionUp>();
  private readonly downs = new Map<string, ConnectionDown>();
  /** Resolve when the closed connections have ended. A member's next one waits for that. */
  private readonly ending = new Map<string, Promise<void>>();
  private readonly wishes = new Map<string, Wishes>();
  /** The streams whose pictures other members want to see. Only these are sent. */
  private seen: ReadonlySet<string> = new Set();
  private opened: { link: JanusLink; room: Promise<JanusHandle> } | undefined;
  private isBehind = false;

  constructor(
    private readonly room: Room,
    private readonly log: Log,
    private readonly server: {
      readonly mixesLayers: boolean;
      connect(): Promise<JanusLink>;
      forget(room: ServerRoom): void;
      tellNoPort(): void;
    },
  ) {
    rooms += 1;
    this.name = `${room.number}-${rooms}`;
  }

  get mixesLayers(): boolean {
    return this.server.mixesLayers;
  }

  receive(uid: string, data: Value): void {
    const signal = readSignal(data);
    if (!signal) throw new CallError("failed", "This signal makes no sense");
    if ("wishes" in signal) {
      this.wishes.set(uid, { uids: new Set(signal.wishes), size: signal.size });
      this.tell(uid, { isSeen: this.seen.has(uid) });
      this.downs.get(uid)?.tellPlaces();
      this.follow();
    } else if ("up" in signal) {
      if ("sdp" in signal) this.upOf(uid, signal.up).take(signal.sdp);
      else this.ups.get(uid)?.askForWholePictures();
    } else if ("sdp" in signal) this.downs.get(uid)?.takeAnswer(signal.down, signal.sdp);
    else if (!isScreenUid(uid) && signal.down !== this.downs.get(uid)?.name) {
      this.closeDown(uid);
      const down = new ConnectionDown(uid, signal.down, this, this.ending.get(`down ${uid}`));
      this.downs.set(uid, down);
      down.follow();
    }
  }

  /** Handles all changes of one moment together. */
  follow(): void {
    if (this.isBehind) return;
    this.isBehind = true;
    setImmediate(() => {
      this.isBehind = false;
      for (const up of this.ups.values()) up.followRights();
      for (const down of this.downs.values()) down.follow();
      const before = this.seen;
      this.seen = new Set([...this.ups.keys()].filter((uid) => this.isWished(uid)));
      for (const uid of this.ups.keys()) {
        if (this.seen.has(uid) !== before.has(uid)) this.tell(uid, { isSeen: this.seen.has(uid) });
      }
    });
  }

  end(uid: string): void {
    this.closeUp(uid);
    this.closeDown(uid);
    this.wishes.delete(uid);
    this.follow();
  }

  close(): void {
    for (const uid of [...this.ups.keys(), ...this.downs.keys()]) this.end(uid);
    this.server.forget(this);
    void this.destroy();
  }

  /** Makes all browsers connect again after the server has died. */
  loseAll(): void {
    this.opened = undefined;
    for (const uid of this.ups.keys()) this.lose("up", uid);
    for (const uid of this.downs.keys()) this.lose("down", uid);
  }

  lose(way: "up" | "down", uid: string, error?: unknown): void {
    if (error instanceof NoPortError) this.server.tellNoPort();
    else if (error) this.log(`media: ${uid} has lost his connection ${way}: ${error}`, uid);
    if (way === "up") this.closeUp(uid);
    else this.closeDown(uid);
    this.tell(uid, { lost: way });
  }

  tell(uid: string, data: FromMediaServer): void {
    const broadcastData = { from: "0", to: uid, data } as unknown as ValueMap;
    this.room.members
      .get(realUid(uid))
      ?.connection?.send({ ch: "media", d: { broadcastName: "signal", broadcastData } });
  }

  async attach(onUp: (isUp: boolean) => void): Promise<JanusHandle> {
    const link = await this.server.connect();
    if (this.opened?.link !== link) this.opened = { link, room: this.open(link) };
    try {
      await this.opened.room;
    } catch (error) {
      this.opened = undefined;
      throw error;
    }
    return link.attach(onUp);
  }

  allowed(uid: string): { audio: boolean; video: boolean } {
    const member = this.room.members.get(realUid(uid));
    return isScreenUid(uid) ? { audio: true, video: true } : allowedOf(member?.rights ?? 0);
  }

  wantedBy(uid: string): { audio: Set<string>; video: Set<string> } {
    const wishes = this.wishes.get(uid);
    const streams = [...this.room.members.values()].flatMap((member) =>
      member.uid === uid ? [] : [...member.streams],
    );
    const present = streams.filter(([other]) => this.ups.get(other)?.isOpen);
    const speaking = present.filter(([, { audio }]) => audio);
    const shown = present.filter(([other]) => wishes && wishes.size !== PictureSize.none && wishes.uids.has(other));
    return { audio: new Set(speaking.map(([other]) => other)), video: new Set(shown.map(([other]) => other)) };
  }

  needsSmall(uid: string): boolean {
    return this.wishes.get(uid)?.size === PictureSize.small;
  }

  private isWished(uid: string): boolean {
    const owner = realUid(uid);
    return [...this.wishes].some(
      ([viewer, { uids, size }]) => viewer !== owner && size !== PictureSize.none && uids.has(uid),
    );
  }

  private upOf(uid: string, name: string): ConnectionUp {
    const former = this.ups.get(uid);
    if (former?.name === name) return former;
    this.closeUp(uid);
    const up = new ConnectionUp(uid, name, this, this.ending.get(`up ${uid}`));
    this.ups.set(uid, up);
    this.follow();
    return up;
  }

  /** The server then empties the member's places with the others. */
  private closeUp(uid: string): void {
    const up = this.ups.get(uid);
    if (!up) return;
    this.ups.delete(uid);
    this.noteEnd(`up ${uid}`, up.close());
    for (const down of this.downs.values()) down.forget(uid);
  }

  private closeDown(uid: string): void {
    const down = this.downs.get(uid);
    if (!down) return;
    this.downs.delete(uid);
    this.noteEnd(`down ${uid}`, down.close());
  }

  private noteEnd(connection: string, end: Promise<void>): void {
    this.ending.set(connection, end);
    void end.then(() => {
      if (this.ending.get(connection) === end) this.ending.delete(connection);
    });
  }

  /** Waits for all connections first: Janus crashes if it destroys a room while it still ends one of them. */
  private async destroy(): Promise<void> {
    await Promise.all(this.ending.values());
    try {
      const handle = await this.opened?.room;
      await handle?.say({ request: "destroy", room: this.name });
      await handle?.detach();
    } catch {
      // Janus has died, and the room with it.
    }
  }

  private async open(link: JanusLink): Promise<JanusHandle> {
    const handle = await link.attach();
    const { name: room } = this;
    const codecs = { audiocodec: "opus", videocodec: "vp8" };
    // The browsers limit their bitrate themselves.
    const limits = { publishers: 1000, bitrate: 0 };
    await handle.say({ request: "create", room, ...codecs, ...limits, dummy_publisher: true });
    const { data } = await handle.say({ request: "listparticipants", room });
    const participants = data.participants as { id: string; dummy?: boolean }[];
    this.nobody = participants.find(({ dummy }) => dummy)?.id ?? "";
    return handle;
  }
}
