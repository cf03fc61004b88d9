import type { Temporal } from "temporal-polyfill";

/** A day of the same month. One that this month lacks is of the next, for no two short ones follow each other. */
export function onDayOfMonth<Time extends Temporal.PlainDate | Temporal.PlainDateTime>(time: Time, day: number): Time {
  const first = time.with({ day: 1 });
  return (day > time.daysInMonth ? first.add({ months: 1 }) : first).with({ day }) as Time;
}
