import { Temporal } from "temporal-polyfill";
import { meeting_cycle } from "./generated/global_pb";
import { meetingsZone } from "./meetingsZone";

interface Plan {
  /** Of the first occurrence. */
  begin: string;
  /** Seconds. */
  duration: number;
  cycle: number;
  /** As in "(UTC+02:00)Eastern European Standard Time". */
  timeZone: string;
}

/** The time between two occurrences of a repeating meeting. Daylight saving time is ignored. */
const steps: Partial<Record<number, { unit: "days" | "months"; count: number }>> = {
  [meeting_cycle.day]: { unit: "days", count: 1 },
  [meeting_cycle.week]: { unit: "days", count: 7 },
  [meeting_cycle.twiceweek]: { unit: "days", count: 14 },
  [meeting_cycle.month]: { unit: "months", count: 1 },
};

/**
 * The begin of the first occurrence that has not ended; a single meeting keeps its begin. Months are counted in the
 * meeting's own time zone: the 30th there can be the 31st in `meetingsZone`.
 */
export function nextBegin(meeting: Plan, now: Temporal.PlainDateTime): Temporal.PlainDateTime {
  const begin = Temporal.PlainDateTime.from(meeting.begin);
  const step = steps[meeting.cycle];
  if (!step) return begin;
  const [, ownZone = meetingsZone] = /^\(UTC([+-](?:[01]\d|2[0-3]):[0-5]\d)\)/.exec(meeting.timeZone) ?? [];
  const inOwnZone = (time: Temporal.PlainDateTime) => time.toZonedDateTime(meetingsZone).withTimeZone(ownZone);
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
