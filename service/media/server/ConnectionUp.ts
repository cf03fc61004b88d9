import { mids } from "./ConnectionRoom";
import { MediaConnection } from "./MediaConnection";

/** The connection that sends one stream: a member's sound and picture, or his screen. */
export class ConnectionUp extends MediaConnection {
  /** Whether others can get the stream: the browser has reached the server. */
  isOpen = false;
  private isPublished = false;
  private readonly silenced = { audio: false, video: false };
  private lastStep: Promise<void> = Promise.resolve();

  /** The first offer opens the connection, the next ones renegotiate it. */
  take(sdp: string): void {
    this.step(async () => {
      // The server begins the encryption anew after a hangup, and a browser that repairs its connection does not.
      if (this.isPublished && !this.isOpen) return this.room.lose("up", this.uid);
      const handle = await this.open();
      if (!this.isPublished) {
        await handle.say({ request: "join", ptype: "publisher", room: this.room.name, id: this.uid });
      }
      const request = this.isPublished ? "configure" : "publish";
      const answer = await handle.say({ request }, { type: "offer", sdp });
      this.isPublished = true;
      // Before the browser can send anything.
      await this.applyRights();
      this.room.tell(this.uid, { up: this.name, sdp: answer.sdp ?? "" });
    });
  }

  askForWholePictures(): void {
    this.step(async () => {
      const handle = await this.open();
      await handle.say({ request: "configure", keyframe: true });
    });
  }

  /** Call this when the owner's rights may have changed. */
  followRights(): void {
    if (this.isPublished && this.hasNewRights) this.step(() => this.applyRights());
  }

  override close(): Promise<void> {
    this.isOpen = false;
    return super.close();
  }

  /** The server refuses a request for a stream whose browser has gone, with all others that it names. */
  protected override reached(isUp: boolean): void {
    this.isOpen = isUp;
    this.room.follow();
  }

  private get hasNewRights(): boolean {
    const { audio, video } = this.room.allowed(this.uid);
    return this.silenced.audio === audio || this.silenced.video === video;
  }

  /** Mutes sound or picture at the server, whatever the browser sends. */
  private async applyRights(): Promise<void> {
    const handle = await this.open();
    const allowed = this.room.allowed(this.uid);
    for (const kind of ["audio", "video"] as const) {
      const mute = !allowed[kind];
      if (this.silenced[kind] === mute) continue;
      const request = { request: "moderate", room: this.room.name, id: this.uid, mid: mids[kind], mute };
      await handle.say(request);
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
