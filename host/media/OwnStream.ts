import type { StreamState } from "./Signalling";
import type { Outgoing, Way } from "./ways/Way";

/** One of the user's streams in the room: microphone and camera, or the screen. */
export class OwnStream {
  /** Set once the service has accepted the stream. */
  way: Way | undefined;
  private state: StreamState = { audio: false, video: false, width: 0, height: 0 };

  constructor(
    readonly uid: string,
    readonly outgoing: () => Outgoing,
    private readonly tell: (method: "state" | "leave", args: object) => void,
  ) {}

  /** Call this after any change to the sent tracks or their state. */
  publish(state: StreamState): void {
    this.way?.sendTracks();
    const changed = Object.entries(state).some(([key, value]) => this.state[key as keyof StreamState] !== value);
    this.state = state;
    if (changed) this.tellState();
  }

  tellState(): void {
    this.tell("state", this.description);
  }

  get description(): object {
    return { uid: this.uid, ...this.state, rotation: 0 };
  }

  close(): void {
    this.way?.close();
    this.tell("leave", { uid: this.uid });
  }
}
