import type { EventFrame } from "../../protocol/frames";
import { type SharedFrame, sharedFrame } from "../connections/Connection";

/** Whom an event is for: pushes go to those who subscribed to them, chat events to everybody inside. */
export interface Audience {
  kind: "push" | "chat";
  /** Only this uid. */
  only?: string;
  /** Everybody but this uid. */
  except?: string;
}

interface LoggedEvent extends Audience {
  frame: SharedFrame;
}

/** Every event of a room, numbered from 1, so that whoever was cut off can get what he missed. */
export class EventLog {
  private readonly events: LoggedEvent[] = [];

  get last(): number {
    return this.events.length;
  }

  add(event: Omit<EventFrame, "n">, audience: Audience): SharedFrame {
    const frame = sharedFrame({ n: this.events.length + 1, ...event });
    this.events.push({ ...audience, frame });
    return frame;
  }

  /** What this uid missed, given the last number that he knows for each kind; none for a kind that he does not hear. */
  missed(uid: string, after: Partial<Record<Audience["kind"], number>>): SharedFrame[] {
    const start = Math.min(...Object.values(after));
    return this.events
      .slice(Math.max(0, start))
      .filter((event, index) => {
        const known = after[event.kind];
        return known !== undefined && Math.max(0, start) + index >= known && isFor(event, uid);
      })
      .map(({ frame }) => frame);
  }
}

export function isFor({ only, except }: Audience, uid: string): boolean {
  return only === undefined ? except !== uid : only === uid;
}
