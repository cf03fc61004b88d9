import { newId } from "../../app/platform/newId";
import { isScreenUid } from "../../protocol/uids";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import { OwnStream } from "./OwnStream";
import { RemoteStream, type Stage } from "./RemoteStream";
import { readState, type Signalling } from "./Signalling";
import { PeerWay } from "./ways/PeerWay";
import { ServerWay } from "./ways/server/ServerWay";
import type { Outgoing, Surroundings } from "./ways/Way";

/** After a restart of the service the others rejoin one by one, while their video continues. */
const comeBackTime = 10_000;

/** The service's answer to a join. `code` is -1 without an answer, and if the stream has left meanwhile. */
interface Entry {
  code: number;
  others: ValueMap[];
  /** The connection down that a media server offers at once. */
  down: string | undefined;
}

/** One stay in a meeting's media: the user's streams, all other members' streams, and the connections between them. */
export class MediaRoom {
  readonly others = new Map<string, RemoteStream>();
  private readonly own = new Map<string, OwnStream>();
  private readonly missing = new Map<string, ReturnType<typeof setTimeout>>();
  private online = true;
  private iceServers: RTCIceServer[] = [];
  private mixesLayers = false;

  constructor(
    private readonly name: string,
    private readonly signalling: Signalling,
    private readonly stage: Stage,
  ) {}

  stream(uid: string): OwnStream | undefined {
    return this.own.get(uid);
  }

  /** Joins with one of the user's streams. Returns the service's code, or -1 if the stream has left meanwhile. */
  async join(uid: string, token: string, outgoing: () => Outgoing): Promise<number> {
    this.leave(uid);
    const stream = new OwnStream(uid, outgoing, (method, args) => this.tell(method, args));
    this.own.set(uid, stream);
    let { code, others, down } = await this.enter(stream, token);
    // The connection broke during the join. The second try waits for the next connection.
    if (code < 0 && this.own.get(uid) === stream) ({ code, others, down } = await this.enter(stream));
    if (code !== 0 && this.own.get(uid) === stream) this.own.delete(uid);
    if (code === 0 && !isScreenUid(uid)) {
      this.stage.emit("onJoinRoomSuccess", { uid, roomName: this.name });
      this.stage.videos.open();
    }
    stream.way?.begin(this.meetAll(others), down);
    return code;
  }

  leave(uid: string): void {
    this.own.get(uid)?.close();
    this.own.delete(uid);
  }

  close(): void {
    for (const uid of this.own.keys()) this.leave(uid);
    for (const timer of this.missing.values()) clearTimeout(timer);
    for (const other of this.others.values()) other.close();
    this.others.clear();
  }

  /** An event from the service. */
  hear(name: string, data: ValueMap): void {
    const uid = String(data.uid);
    if (name === "signal") this.own.get(String(data.to))?.way?.receive(String(data.from), data.data);
    else if (name === "joined") this.meet(uid);
    else if (name === "state") this.others.get(uid)?.update(readState(data));
    else if (name === "left") this.forget(uid, data.reason === 0 ? 0 : 1);
    else console.error(`The media of a room know no event "${name}"`);
  }

  /** Media still flow between the browsers, but signals do not get through. */
  lost(): void {
    this.online = false;
  }

  /**
   * Signals get through again. `others`: the other members' current streams, or undefined if the service has dropped
   * our own. Returns the uids that the service does not accept again.
   */
  async returned(others: readonly ValueMap[] | undefined): Promise<string[]> {
    this.online = true;
    if (others) {
      const present = this.meetAll(others);
      for (const uid of this.others.keys()) if (!present.includes(uid)) this.forget(uid, 0);
    }
    const refused: string[] = [];
    for (const stream of [...this.own.values()].filter(({ way }) => way)) {
      const { code, down } = others ? { code: 0, down: undefined } : await this.joinAgain(stream);
      if (code > 0) refused.push(stream.uid);
      if (code !== 0) continue;
      stream.way?.returned(down);
      if (others) stream.tellState();
    }
    return refused;
  }

  private async joinAgain(stream: OwnStream): Promise<Entry> {
    const entry = await this.enter(stream);
    const { code, others } = entry;
    const present = this.meetAll(others);
    for (const uid of this.others.keys()) {
      if (code !== 0 || present.includes(uid) || this.missing.has(uid)) continue;
      this.missing.set(
        uid,
        setTimeout(() => this.forget(uid, 1), comeBackTime),
      );
    }
    return entry;
  }

  private async enter(stream: OwnStream, token?: string): Promise<Entry> {
    // A media server then makes its offer at once, without another request.
    const down = "RTCPeerConnection" in globalThis ? newId() : undefined;
    let answer: Value = null;
    try {
      const proof = { token: token ?? (await this.signalling.ticket()), roomName: this.name };
      answer = await this.signalling.call("join", { ...proof, ...stream.description, ...(down && { down }) });
    } catch (error) {
      console.error("The service did not take the stream:", error);
    }
    const { code = -1, streams, hasMediaServer, mixesLayers, iceServers } = isValueMap(answer) ? answer : {};
    // If the stream has left meanwhile, the service has removed it again: "leave" was sent after "join".
    if (code !== 0 || this.own.get(stream.uid) !== stream) return { code: Number(code) || -1, others: [], down };
    this.iceServers = Array.isArray(iceServers) ? iceServers : [];
    this.mixesLayers = mixesLayers === true;
    const Way = hasMediaServer === true ? ServerWay : PeerWay;
    // The way may have changed with a restart of the service.
    if (!(stream.way instanceof Way)) {
      stream.way?.close();
      stream.way = new Way(stream.uid, stream.outgoing, this.around(stream.uid));
    }
    return { code, others: Array.isArray(streams) ? streams.filter(isValueMap) : [], down };
  }

  private meetAll(states: readonly ValueMap[]): string[] {
    return states.map((state) => {
      const uid = String(state.uid);
      this.meet(uid).update(readState(state));
      return uid;
    });
  }

  private meet(uid: string): RemoteStream {
    clearTimeout(this.missing.get(uid));
    this.missing.delete(uid);
    let other = this.others.get(uid);
    if (!other) {
      other = new RemoteStream(uid, this.stage);
      this.others.set(uid, other);
    }
    return other;
  }

  private forget(uid: string, reason: 0 | 1): void {
    for (const stream of this.own.values()) stream.way?.forget(uid);
    this.others.get(uid)?.end(reason);
    this.others.delete(uid);
  }

  /** What the way of one of the user's streams needs. Screens only send. */
  private around(uid: string): Surroundings {
    const sees = !isScreenUid(uid);
    return {
      iceServers: () => this.iceServers,
      mixesLayers: () => this.mixesLayers,
      online: () => this.online,
      others: this.others,
      shows: (other) => sees && this.stage.videos.isShown(other),
      signal: (data, to) => this.tell("signal", { uid, data, ...(to ? { to } : {}) }),
      received: (other, tracks) => {
        if (sees) this.others.get(other)?.receive(tracks);
      },
      holdBackVideos: (areHeldBack) => this.stage.emit("onRemoteVideoHeldBack", { isHeldBack: areHeldBack }),
    };
  }

  private tell(method: "state" | "signal" | "leave", args: object): void {
    this.signalling.call(method, args).catch((error) => {
      // Anything lost with the connection is sent again after the reconnect.
      if (this.online) console.error(`The service did not take "${method}":`, error);
    });
  }
}
