import { Temporal } from "temporal-polyfill";
import { meetingsZone } from "./meetingsZone";

export interface Zoned {
  /** As in "(UTC+02:00)Eastern European Standard Time". */
  timeZone: string;
  /** As in "Europe/Athens". Older meetings have none. */
  timeZoneId: string;
}

/** The zone in which a meeting keeps its hour. Without an id it is the offset in the label, all year. */
export function ownZone({ timeZone, timeZoneId }: Zoned): string {
  if (timeZoneId && isZone(timeZoneId)) return timeZoneId;
  return /^\(UTC([+-](?:[01]\d|2[0-3]):[0-5]\d)\)/.exec(timeZone)?.[1] ?? meetingsZone;
}

/** Whether times can be computed in this zone here. */
export function isZone(id: string): boolean {
  try {
    Temporal.Now.zonedDateTimeISO(id);
    return true;
  } catch {
    return false;
  }
}
