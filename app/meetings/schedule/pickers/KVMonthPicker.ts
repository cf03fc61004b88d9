import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../../core/texts/KVLocale";
import { toQuarterHour } from "../../../core/time/wallClock";
import { type Picker, timeOn, timeWheels } from "./Picker";

/** The day and time of a monthly meeting. It starts this month, even if that day has passed. */
export function KVMonthPicker(current: Temporal.PlainDateTime, today: Temporal.PlainDate): Picker {
  const time = toQuarterHour(current);
  const rows = Array.from({ length: 31 }, (_, day) => String(day + 1));
  return {
    wheels: [{ label: getLocale("Meeting_monthly"), rows, start: time.day - 1 }, ...timeWheels(time)],
    finalTime: ([day = 0, hour, quarter]) => timeOn(onDayOfMonth(today, day + 1), hour, quarter),
  };
}

/** The day in this month, or in the next if this month is too short. Two short months never follow each other. */
function onDayOfMonth(date: Temporal.PlainDate, day: number): Temporal.PlainDate {
  const first = date.with({ day: 1 });
  return (day > date.daysInMonth ? first.add({ months: 1 }) : first).with({ day });
}
