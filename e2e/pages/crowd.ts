import { cameraLimit } from "../../host/media/sendLimits";
import { ServerWay } from "../../host/media/ways/server/ServerWay";
import { decodeAnswerOrEvent, encodeFrame } from "../../protocol/frames";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";

interface Seat {
  uid: string;
  token: string;
  room: string;
}

let devices: MediaStream | undefined;
const members = new Map<string, BareMember>();

/** Somebody with connections of his own and nothing else: no app, nothing is drawn. One page can hold many. */
class BareMember {
  /** Whose pictures he wishes to get. */
  shown: readonly string[] = [];
  private readonly socket = new WebSocket(`${location.origin.replace("http", "ws")}/ws`);
  private readonly waiting = new Map<number, (answer: ValueMap) => void>();
  private readonly others = new Map<string, { speaks: boolean }>();
  private way: ServerWay | undefined;
  private calls = 0;
  private sends = { audio: false, video: false };

  constructor(private readonly seat: Seat) {
    this.socket.onmessage = ({ data }) => this.receive(data);
  }

  async join(): Promise<void> {
    const { uid, token, room } = this.seat;
    await new Promise((resolve) => this.socket.addEventListener("open", resolve));
    await this.call("link", "hello", { device: uid, page: uid });
    await this.call("portix_acctra", "anonymousLogin", { uid: Number(uid), token });
    await this.call("portix_chatto", "open", { uid: Number(uid) });
    await this.call("portix_chatto", "joinChatRoom", { chatRoomId: Number(room), extra: {} });
    const { streams } = await this.call("media", "join", { token, roomName: room, uid });
    for (const stream of streams as ValueMap[]) this.others.set(String(stream.uid), { speaks: true });
    const way = new ServerWay(uid, () => this.outgoing, {
      iceServers: () => [],
      online: () => true,
      others: this.others,
      shows: (other) => this.shown.includes(other),
      signal: (data) => void this.call("media", "signal", { uid, data: data as ValueMap }),
      received: () => {},
    });
    this.way = way;
    way.begin();
  }

  show(uids: readonly string[]): void {
    this.shown = uids;
    this.way?.tellWish();
  }

  async send({ audio, video }: { audio: boolean; video: boolean }): Promise<void> {
    this.sends = { audio, video };
    this.way?.sendTracks();
    const size = video ? { width: 640, height: 360 } : { width: 0, height: 0 };
    await this.call("media", "state", { uid: this.seat.uid, audio, video, ...size, rotation: 0 });
  }

  private get outgoing() {
    const [audio = null] = this.sends.audio ? (devices?.getAudioTracks() ?? []) : [];
    const [video = null] = this.sends.video ? (devices?.getVideoTracks() ?? []) : [];
    return { audio, video, limit: cameraLimit(undefined) };
  }

  private call(ch: string, m: string, a: ValueMap): Promise<ValueMap> {
    this.calls += 1;
    const id = this.calls;
    this.socket.send(encodeFrame({ id, ch, m, a }));
    return new Promise((resolve) => this.waiting.set(id, resolve));
  }

  private receive(text: string): void {
    const frame = decodeAnswerOrEvent(text);
    if ("id" in frame) {
      if (!("r" in frame)) throw new Error(`The service refused a call: ${frame.e.message}`);
      this.waiting.get(frame.id)?.(isValueMap(frame.r) ? frame.r : {});
      this.waiting.delete(frame.id);
    } else if (frame.ch === "media") this.hear(String(frame.d.broadcastName), frame.d.broadcastData as ValueMap);
  }

  private hear(name: string, { uid, data }: Record<string, Value>): void {
    if (name === "signal") this.way?.receive("", data);
    else if (name === "joined") this.others.set(String(uid), { speaks: true });
    else if (name === "left") {
      this.others.delete(String(uid));
      this.way?.forget(String(uid));
    }
    this.way?.tellWish();
  }
}

const crowd = {
  members,

  /** One after the other, as people come. */
  async join(seats: readonly Seat[]): Promise<void> {
    devices ??= await navigator.mediaDevices.getUserMedia({
      audio: true,
      video: { width: 640, height: 360, frameRate: 15 },
    });
    for (const seat of seats) {
      const member = new BareMember(seat);
      members.set(seat.uid, member);
      await member.join();
    }
  },

  async send(devices: { audio: boolean; video: boolean }): Promise<void> {
    await Promise.all([...members.values()].map((member) => member.send(devices)));
  },
};

declare global {
  interface Window {
    crowd: typeof crowd;
  }
}

window.crowd = crowd;
