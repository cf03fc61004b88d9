import { Temporal } from "temporal-polyfill";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import type { Meeting } from "./meetings";

type Plan = Pick<Meeting, "begin" | "duration" | "cycle">;

/** How far the occurrences of a repeating meeting lie apart, on the +08:00 clock, which knows no summer time. */
const steps: Partial<Record<number, { unit: "days" | "months"; count: number }>> = {
  [meeting_cycle.day]: { unit: "days", count: 1 },
  [meeting_cycle.week]: { unit: "days", count: 7 },
  [meeting_cycle.twiceweek]: { unit: "days", count: 14 },
  [meeting_cycle.month]: { unit: "months", count: 1 },
};

/** A repeating meeting begins at its first occurrence whose end lies ahead; a single one when it was planned. */
export function nextBegin(meeting: Plan, now: Temporal.PlainDateTime): Temporal.PlainDateTime {
  const begin = Temporal.PlainDateTime.from(meeting.begin);
  const step = steps[meeting.cycle];
  if (!step) return begin;
  const latestEnded = now.subtract({ seconds: meeting.duration });
  const { unit, count } = step;
  const passed = begin.until(latestEnded, { largestUnit: unit })[unit];
  // Always counted from the first begin: after a short month the 31st comes back.
  let repeats = Math.max(0, Math.floor(passed / count)) * count;
  let next = begin.add({ [unit]: repeats });
  while (Temporal.PlainDateTime.compare(next, latestEnded) <= 0) {
    repeats += count;
    next = begin.add({ [unit]: repeats });
  }
  return next;
}
