import { setTimeout as pause } from "node:timers/promises";
import type { Log } from "../../ground/log";
import type { Settings } from "../../ground/settings";
import type { Room } from "../../rooms/Room";
import type { JanusLink } from "./JanusLink";
import { isJanusInstalled, JanusProcess } from "./JanusProcess";
import { ServerRoom } from "./ServerRoom";

/** In milliseconds. */
const times = { pauseAfterFailure: 1_000, pauseOfLog: 60_000 };

/** Relays the sound and pictures of all meetings, if Janus is installed. Restarts Janus when it dies. */
export class MediaServer {
  /** See `JanusLink`. */
  mixesLayers = false;
  private readonly rooms = new Set<ServerRoom>();
  private current: Promise<JanusProcess>;
  private isStopped = false;
  /** When a failure that repeats itself was last logged. */
  private readonly loggedAt = new Map<string, number>();

  private constructor(
    first: JanusProcess,
    private readonly settings: Pick<Settings, "dataFolder" | "mediaServer">,
    private readonly log: Log,
  ) {
    this.current = Promise.resolve(first);
    this.watch(first);
  }

  /** Returns `undefined` if Janus is not installed, is turned off or does not start. */
  static async start(settings: Settings, log: Log): Promise<MediaServer | undefined> {
    const { dataFolder, mediaServer } = settings;
    if (!mediaServer.use || !isJanusInstalled()) return undefined;
    try {
      return new MediaServer(await JanusProcess.start(dataFolder, mediaServer), settings, log);
    } catch (error) {
      log(`media: ${(error as Error).message}`);
      return undefined;
    }
  }

  open(room: Room): ServerRoom {
    const opened = new ServerRoom(room, this.log, this);
    this.rooms.add(opened);
    return opened;
  }

  forget(room: ServerRoom): void {
    this.rooms.delete(room);
  }

  async stop(): Promise<void> {
    this.isStopped = true;
    await (await this.current).stop();
  }

  /** There is no free port for a member, whose browser tries again twice a second. */
  tellNoPort(): void {
    const { udpPorts } = this.settings.mediaServer;
    this.logSeldom(
      `Some members get no sound: the UDP ports ${udpPorts} are all in use. Set more in mediaServer.udpPorts`,
    );
  }

  /** Waits while Janus restarts. */
  async connect(): Promise<JanusLink> {
    return (await this.current).link;
  }

  private watch(running: JanusProcess): void {
    this.mixesLayers = running.link.mixesLayers;
    running.link.onClose(() => {
      if (this.isStopped) return;
      this.log("media: Janus has ended, and starts again");
      this.current = this.startAgain(running);
      for (const room of this.rooms) room.loseAll();
    });
  }

  private async startAgain(former: JanusProcess): Promise<JanusProcess> {
    await former.stop();
    for (;;) {
      try {
        const process = await JanusProcess.start(this.settings.dataFolder, this.settings.mediaServer);
        this.watch(process);
        return process;
      } catch (error) {
        if (this.isStopped) return former;
        this.logSeldom((error as Error).message);
        await pause(times.pauseAfterFailure);
      }
    }
  }

  private logSeldom(line: string): void {
    const now = performance.now();
    if (now - (this.loggedAt.get(line) ?? Number.NEGATIVE_INFINITY) < times.pauseOfLog) return;
    this.loggedAt.set(line, now);
    this.log(`media: ${line}`);
  }
}
