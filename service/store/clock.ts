import { Temporal } from "temporal-polyfill";
import { meetingsZone } from "../../protocol/meetingsZone";

/** "yyyy-MM-dd HH:mm:ss", the form of all times on the wire. */
export function timeText(time: Temporal.PlainDateTime): string {
  return time.toString({ smallestUnit: "second" }).replace("T", " ");
}

export function readTime(text: string): Temporal.PlainDateTime | undefined {
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(text)) return undefined;
  try {
    return Temporal.PlainDateTime.from(text.replace(" ", "T"));
  } catch {
    return undefined;
  }
}

/** The wall clock at a moment, given in milliseconds. */
export function clockAt(moment: number): Temporal.PlainDateTime {
  return Temporal.Instant.fromEpochMilliseconds(moment).toZonedDateTimeISO(meetingsZone).toPlainDateTime();
}

export function momentOf(time: Temporal.PlainDateTime): number {
  return time.toZonedDateTime(meetingsZone).epochMilliseconds;
}
