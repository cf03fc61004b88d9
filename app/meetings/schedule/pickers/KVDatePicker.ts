import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../../core/texts/KVLocale";
import { toQuarterHour } from "../../../core/time/wallClock";
import { type Picker, timeOn, timeWheels } from "./Picker";

const days = 366;

/** The start of a single meeting: today or one of the next 365 days, and a time. */
export function KVDatePicker(current: Temporal.PlainDateTime, today: Temporal.PlainDate): Picker {
  const time = toQuarterHour(current);
  const ahead = today.until(time.toPlainDate()).days;
  const start = ahead > 0 && ahead < days ? ahead : 0;
  return {
    wheels: [{ label: getLocale("Meeting_start_time"), rows: daysFrom(today), start, share: 2 }, ...timeWheels(time)],
    finalTime: ([day = 0, hour, quarter]) => timeOn(today.add({ days: day }), hour, quarter),
  };
}

/** Built month by month, for speed: 366 separate date calculations would delay the sheet. */
function daysFrom(today: Temporal.PlainDate): string[] {
  const rows: string[] = [];
  for (let first = today; rows.length < days; first = first.add({ months: 1 }).with({ day: 1 })) {
    const { day, daysInMonth } = first;
    const month = first.toString().slice(0, -2);
    for (let next = day; next <= daysInMonth; next += 1) rows.push(month + String(next).padStart(2, "0"));
  }
  return rows.slice(0, days);
}
