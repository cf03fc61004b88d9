import { isValueMap, type Value, type ValueMap } from "../../../protocol/values";
import { eventChannel } from "../../platform/channels/channels";
import { Portixlogger } from "../Portixlogger";
import type { Heard, Listeners } from "./Listeners";
import { asMap } from "./readers";

/** How the data of each event become what the listeners hear. */
export type EventReaders<L> = {
  [Event in keyof Required<L>]: (data: ValueMap) => Heard<Required<L>, Event>;
};

/**
 * Hears an SDK's events from now on, each with its name and data. One that `heard` cannot read is dropped with a line in
 * the log; neither that nor an error of the channel ends the listening.
 */
export function hearEvents(
  { events, argument = events, tag }: { events: string; argument?: string; tag: string },
  heard: (name: string, data: Value, event: ValueMap) => void,
): void {
  eventChannel(events).listen(
    argument,
    (event) => {
      const name = isValueMap(event) ? event.broadcastName : undefined;
      try {
        if (!isValueMap(event) || typeof name !== "string") throw new TypeError("it has no name");
        heard(name, event.broadcastData ?? {}, event);
      } catch (error) {
        Portixlogger.error(tag, `Dropped the event "${name}":`, error);
      }
    },
    (error) => Portixlogger.error(tag, "_onRcvBroadcastError error:", error),
  );
}

/** Tells an event by its name to whoever listens. One that nobody hears, or that has no reader, is not even read. */
export function passOn<L extends object>(
  name: string,
  data: Value,
  readers: EventReaders<L>,
  listeners: Listeners<L>,
): void {
  if (listeners.size === 0 || !Object.hasOwn(readers, name)) return;
  const event = name as keyof L;
  listeners.tell(event, ...(readers[event](asMap(data)) as Heard<L, keyof L>));
}
