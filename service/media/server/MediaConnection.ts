import type { ConnectionRoom } from "./ConnectionRoom";
import type { JanusHandle } from "./JanusLink";

/** One connection between a browser and the media server. */
export abstract class MediaConnection {
  protected isClosed = false;
  private handle: Promise<JanusHandle> | undefined;

  constructor(
    readonly uid: string,
    /** The name that the browser gave it. */
    readonly name: string,
    protected readonly room: ConnectionRoom,
    /**
     * Resolves when the former connection has ended. The server refuses a second one with the same uid, and a script
     * could open thousands at once.
     */
    private readonly formerIsGone: Promise<void> | undefined,
  ) {}

  /** Resolves when the connection has ended, also if it was still opening. */
  async close(): Promise<void> {
    this.isClosed = true;
    await this.formerIsGone;
    const handle = await this.handle?.catch(() => undefined);
    await handle?.detach();
  }

  /** Opens the connection at the first call. */
  protected open(): Promise<JanusHandle> {
    this.handle ??= this.attach();
    return this.handle;
  }

  /** The browser has reached the server, or has gone. */
  protected reached(_isUp: boolean): void {}

  private async attach(): Promise<JanusHandle> {
    await this.formerIsGone;
    if (this.isClosed) throw new Error("The connection was closed before it opened");
    return this.room.attach((isUp) => this.reached(isUp));
  }
}
