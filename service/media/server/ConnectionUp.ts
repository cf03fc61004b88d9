import { type ConnectionRoom, mids } from "./ConnectionRoom";
import type { JanusHandle } from "./JanusLink";

/** The connection that sends one stream: a member's sound and picture, or his screen. */
export class ConnectionUp {
  /** Whether others can get the stream: the browser has reached the server. */
  isOpen = false;
  private isPublished = false;
  private handle: JanusHandle | undefined;
  private readonly silenced = { audio: false, video: false };
  private lastStep: Promise<void> = Promise.resolve();
  private isClosed = false;

  constructor(
    readonly uid: string,
    /** The name that the browser gave it. */
    readonly name: string,
    private readonly room: ConnectionRoom,
    /** Resolves when the former connection has ended. The server refuses a second one with the same uid. */
    private readonly formerIsGone?: Promise<void>,
  ) {}

  /** The first offer opens the connection, the next ones renegotiate it. */
  take(sdp: string): void {
    this.step(async () => {
      const jsep = { type: "offer", sdp } as const;
      const handle = this.handle ?? (await this.join());
      const answer = await handle.say({ request: this.isPublished ? "configure" : "publish" }, jsep);
      this.isPublished = true;
      // Before the browser can send anything.
      await this.applyRights();
      this.room.tell(this.uid, { up: this.name, sdp: answer.sdp ?? "" });
    });
  }

  askForWholePictures(): void {
    this.step(async () => void (await this.handle?.say({ request: "configure", keyframe: true })));
  }

  /** Call this when the owner's rights may have changed. */
  followRights(): void {
    if (this.isPublished && this.hasNewRights) this.step(() => this.applyRights());
  }

  async close(): Promise<void> {
    this.isClosed = true;
    this.isOpen = false;
    await Promise.all([this.formerIsGone, this.handle?.detach()]);
  }

  private async join(): Promise<JanusHandle> {
    await this.formerIsGone;
    const handle = await this.room.attach(() => {
      this.isOpen = true;
      this.room.follow();
    });
    this.handle = handle;
    if (this.isClosed) await handle.detach();
    else await handle.say({ request: "join", ptype: "publisher", room: this.room.name, id: this.uid });
    return handle;
  }

  private get hasNewRights(): boolean {
    const { audio, video } = this.room.allowed(this.uid);
    return this.silenced.audio === audio || this.silenced.video === video;
  }

  /** Mutes sound or picture at the server, whatever the browser sends. */
  private async applyRights(): Promise<void> {
    const allowed = this.room.allowed(this.uid);
    for (const kind of ["audio", "video"] as const) {
      const mute = !allowed[kind];
      if (this.silenced[kind] === mute) continue;
      const request = { request: "moderate", room: this.room.name, id: this.uid, mid: mids[kind], mute };
      await this.handle?.say(request);
      this.silenced[kind] = mute;
    }
  }

  /** Runs one step after the other. After a failure the browser makes a new connection. */
  private step(step: () => Promise<void>): void {
    this.lastStep = this.lastStep.then(async () => {
      try {
        if (!this.isClosed) await step();
      } catch (error) {
        if (!this.isClosed) this.room.lose("up", this.uid, error);
      }
    });
  }
}
