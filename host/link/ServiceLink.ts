import { PlatformError } from "../../app/platform/channels/Host";
import { pause } from "../../app/platform/pause";
import type { EventFrame } from "../../protocol/frames";
import type { Value } from "../../protocol/values";
import { ServiceSocket } from "./ServiceSocket";

export interface LinkUser {
  /** Signs in and rejoins on a new connection, before any waiting call is sent. */
  greet(connection: ServiceSocket): Promise<void>;
  onEvent(event: EventFrame): void;
  onLost(): void;
  /** A meeting is open: a lost connection must be noticed soon. */
  isBusy(): boolean;
}

const callsWaitFor = 15_000;
/** Only in a meeting, where no large answer delays the answer to a ping. */
const busyPingWaitsFor = 5_000;
const longestRetryPause = 5_000;

/** The connection to the service. It opens with the first call and then reconnects whenever it breaks. */
export class ServiceLink {
  private connection: ServiceSocket | undefined;
  private waiting: ((connection: ServiceSocket) => void)[] = [];
  private started = false;
  /** Ends the current pause. */
  private wake = new AbortController();

  constructor(
    private readonly address: string,
    private readonly user: LinkUser,
  ) {}

  /**
   * Calls are sent in order. A call fails if there is no connection within 15 s, or if its connection breaks: the
   * service may have received it, so it is never sent twice.
   */
  async call(channel: string, method: string, args: Value): Promise<Value> {
    const connection = await this.connected(callsWaitFor);
    return connection.call(channel, method, args);
  }

  /** Resolves as soon as calls can be sent; rejects after `within` milliseconds. */
  connected(within: number): Promise<ServiceSocket> {
    if (!this.started) {
      this.started = true;
      void this.stayConnected();
    }
    if (this.connection) return Promise.resolve(this.connection);
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => reject(new PlatformError("lost", "The service cannot be reached")), within);
      this.waiting.push((connection) => {
        clearTimeout(timer);
        resolve(connection);
      });
    });
  }

  /** Checks the connection, or retries, at once. For events that may have broken it or may bring it back. */
  look(): void {
    this.wake.abort();
  }

  private async stayConnected(): Promise<never> {
    for (let failures = 0; ; failures += 1) {
      const connection = await this.open();
      if (connection) {
        failures = 0;
        await this.watch(connection);
      }
      await this.rest(Math.min(250 * 2 ** failures, longestRetryPause));
    }
  }

  private async open(): Promise<ServiceSocket | undefined> {
    let connection: ServiceSocket | undefined;
    try {
      connection = await ServiceSocket.open(
        this.address,
        (event) => this.user.onEvent(event),
        () => this.lose(),
      );
      await this.user.greet(connection);
    } catch (error) {
      if (connection?.isOpen) console.error("The service refused the connection:", error);
      connection?.drop();
      return undefined;
    }
    this.connection = connection;
    for (const go of this.waiting.splice(0)) go(connection);
    return connection;
  }

  private async watch(connection: ServiceSocket): Promise<void> {
    while (connection.isOpen) {
      await this.rest(this.user.isBusy() ? 5_000 : 30_000);
      const answerWithin = this.user.isBusy() ? busyPingWaitsFor : callsWaitFor;
      // An unanswered ping ends the connection.
      if (connection.isOpen) await connection.call("link", "ping", {}, answerWithin).catch(() => {});
    }
  }

  /** Pauses, unless `look` or a lost connection ends it sooner. */
  private rest(time: number): Promise<void> {
    this.wake = new AbortController();
    return pause(time, this.wake.signal);
  }

  private lose(): void {
    if (!this.connection) return;
    this.connection = undefined;
    this.user.onLost();
    this.wake.abort();
  }
}
