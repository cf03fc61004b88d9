import { Temporal } from "temporal-polyfill";
import { meeting_cycle } from "./generated/global_pb";
import { meetingsZone } from "./meetingsZone";
import { ownZone, type Zoned } from "./ownZone";

interface Plan extends Zoned {
  /** Of the first occurrence. */
  begin: string;
  /** Seconds. */
  duration: number;
  cycle: number;
}

/** The time between two occurrences of a repeating meeting. */
const steps: Partial<Record<number, { unit: "days" | "months"; count: number }>> = {
  [meeting_cycle.day]: { unit: "days", count: 1 },
  [meeting_cycle.week]: { unit: "days", count: 7 },
  [meeting_cycle.twiceweek]: { unit: "days", count: 14 },
  [meeting_cycle.month]: { unit: "months", count: 1 },
};

/**
 * The begin of the first occurrence that has not ended; a single meeting keeps its begin. Days and months are counted in
 * the meeting's own time zone: its hour stays when summer time begins, and the 30th there can be the 31st in
 * `meetingsZone`.
 */
export function nextBegin(meeting: Plan, now: Temporal.PlainDateTime): Temporal.PlainDateTime {
  const begin = Temporal.PlainDateTime.from(meeting.begin);
  const step = steps[meeting.cycle];
  if (!step) return begin;
  const zone = ownZone(meeting);
  const inOwnZone = (time: Temporal.PlainDateTime) => time.toZonedDateTime(meetingsZone).withTimeZone(zone);
  const first = inOwnZone(begin);
  const latestEnded = inOwnZone(now.subtract({ seconds: meeting.duration }));
  const { unit, count } = step;
  const passed = first.until(latestEnded, { largestUnit: unit })[unit];
  // Always counted from the first begin, so that the 31st comes back after a short month.
  let repeats = Math.max(0, Math.floor(passed / count)) * count;
  let next = first.add({ [unit]: repeats });
  while (Temporal.ZonedDateTime.compare(next, latestEnded) <= 0) {
    repeats += count;
    next = first.add({ [unit]: repeats });
  }
  return next.withTimeZone(meetingsZone).toPlainDateTime();
}
