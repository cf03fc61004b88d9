import { isValueMap, type Value, type ValueMap } from "../../../protocol/values";
import { eventChannel } from "../../platform/channels/channels";
import { Portixlogger } from "../Portixlogger";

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
        heard(name, event.broadcastData ?? null, event);
      } catch (error) {
        Portixlogger.error(tag, `Dropped the event "${name}":`, error);
      }
    },
    (error) => Portixlogger.error(tag, "_onRcvBroadcastError error:", error),
  );
}
