import { isValueMap, type Value, type ValueMap } from "../../../protocol/values";
import { eventChannel } from "../../platform/channels/channels";
import { Portixlogger } from "../Portixlogger";
import type { Heard, Listeners } from "./Listeners";
import { asMap } from "./readers";

/** For each event, converts its data to the listeners' arguments. */
export type EventReaders<L> = {
  [Event in keyof Required<L>]: (data: ValueMap) => Heard<Required<L>, Event>;
};

/**
 * Subscribes to an SDK's events. One that `heard` cannot read is dropped with a line in the log. Neither that nor an
 * error of the channel ends the subscription.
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

/** Passes an event on to the listeners. Ignored if there are none, or if no reader has its name. */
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
