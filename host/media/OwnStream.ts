import { isScreenUid } from "../../protocol/uids";
import { type Outgoing, PeerLink, type Surroundings } from "./PeerLink";
import type { StreamState } from "./Signalling";

/** What an own stream needs of the room. */
interface StreamRoom {
  tell(method: "state" | "signal" | "leave", args: object): void;
  around(other: string): Omit<Surroundings, "send">;
}

/** One of the own streams in the room: the member with microphone and camera, or his screen. */
export class OwnStream {
  readonly connections = new Map<string, PeerLink>();
  /** Whether the service has taken it into the room. */
  isIn = false;
  private state: StreamState = { audio: false, video: false, width: 0, height: 0 };

  constructor(
    readonly uid: string,
    private readonly outgoing: () => Outgoing,
    private readonly room: StreamRoom,
  ) {}

  /** The connection with another stream. Two screens have none. */
  connect(other: string): PeerLink | undefined {
    if (isScreenUid(this.uid) && isScreenUid(other)) return undefined;
    let connection = this.connections.get(other);
    if (!connection) {
      const send = (data: object) => this.room.tell("signal", { uid: this.uid, to: other, data });
      connection = new PeerLink(this.uid, other, this.outgoing, { ...this.room.around(other), send });
      this.connections.set(other, connection);
    }
    return connection;
  }

  disconnect(other: string): void {
    this.connections.get(other)?.close();
    this.connections.delete(other);
  }

  /** To be called whenever what goes out has changed, and how the others are to take it. */
  publish(state: StreamState): void {
    for (const connection of this.connections.values()) connection.sendTracks();
    const changed = Object.entries(state).some(([key, value]) => this.state[key as keyof StreamState] !== value);
    this.state = state;
    if (changed) this.tellState();
  }

  tellState(): void {
    this.room.tell("state", this.description);
  }

  get description(): object {
    return { uid: this.uid, ...this.state, rotation: 0 };
  }

  close(): void {
    for (const connection of this.connections.values()) connection.close();
    this.connections.clear();
    this.room.tell("leave", { uid: this.uid });
  }
}
