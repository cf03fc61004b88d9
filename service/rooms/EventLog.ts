import type { EventFrame } from "../../protocol/frames";
import { frameBytes } from "./Connection";

/** Chat events are for all members, pushes for those who subscribed to them. */
type Kind = "chat" | "push";

/** For each kind of event that a member gets: the number of the last event before he subscribed. */
export type Hearing = Partial<Record<Kind, number>>;

/** Whom an event is for. */
export interface Audience {
  kind: Kind;
  /** Only this uid. */
  only?: string;
  /** Everybody but this uid. */
  except?: string;
}

interface LoggedEvent extends Audience {
  frame: Buffer;
}

/** In bytes. Older events are dropped: nobody could receive so much at once. */
const largestLog = 50_000_000;

/**
 * A phone would take a minute over more events. Without them, the page only lacks the chat lines: it loads everything else
 * when it is back. A class of 30 that draws without a pause makes so many in five minutes.
 */
const mostMissed = 10_000;

/** In bytes, for the logs of all rooms together. */
const largestLogs = 300_000_000;

/** The logs of all open rooms. When they are too large together, only the largest one drops events. */
export class EventLogs {
  private readonly open = new Set<EventLog>();
  /** All that was ever added, in bytes. */
  written = 0;
  private size = 0;

  begin(): EventLog {
    const log = new EventLog((bytes) => this.change(bytes));
    this.open.add(log);
    return log;
  }

  end(log: EventLog): void {
    if (this.open.delete(log)) this.size -= log.size;
  }

  private change(bytes: number): void {
    this.size += bytes;
    if (bytes < 0) return;
    this.written += bytes;
    while (this.size > largestLogs) {
      const largest = [...this.open].reduce((one, other) => (one.size >= other.size ? one : other));
      largest.forgetOldest();
    }
  }
}

/** The events of a room, numbered from 1, so that a member who was cut off can get what he missed. */
export class EventLog {
  size = 0;
  private readonly events: LoggedEvent[] = [];
  private forgotten = 0;

  constructor(private readonly onChange: (bytes: number) => void = () => {}) {}

  get last(): number {
    return this.forgotten + this.events.length;
  }

  add(event: Omit<EventFrame, "n">, audience: Audience): Buffer {
    const frame = frameBytes({ n: this.last + 1, ...event });
    this.events.push({ ...audience, frame });
    this.change(frame.length);
    while (this.size > largestLog) this.forgetOldest();
    return frame;
  }

  forgetOldest(): void {
    const oldest = this.events.shift();
    if (!oldest) return;
    this.forgotten += 1;
    this.change(-oldest.frame.length);
  }

  private change(bytes: number): void {
    this.size += bytes;
    this.onChange(bytes);
  }

  /** Whether a page can still get all events after this one. */
  reaches(after: number): boolean {
    return after >= Math.max(this.forgotten, this.last - mostMissed);
  }

  /** The events after `after` that are for this user and of a kind that he gets. */
  missed(uid: string, hears: Hearing, after: number): Buffer[] {
    return this.events
      .slice(after - this.forgotten)
      .filter((event, index) => after + index >= (hears[event.kind] ?? Number.POSITIVE_INFINITY) && isFor(event, uid))
      .map(({ frame }) => frame);
  }
}

export function isFor({ only, except }: Audience, uid: string): boolean {
  return only === undefined ? except !== uid : only === uid;
}
