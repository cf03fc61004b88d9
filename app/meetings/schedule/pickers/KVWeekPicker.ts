import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../../core/texts/KVLocale";
import { toQuarterHour } from "../../../core/time/wallClock";
import { weekdayName } from "../weekdayName";
import { type Picker, timeOn, timeWheels } from "./Picker";

/** The weekday and time of a weekly meeting, within the next seven days. */
export function KVWeekPicker(current: Temporal.PlainDateTime, today: Temporal.PlainDate): Picker {
  const time = toQuarterHour(current);
  const rows = Array.from({ length: 7 }, (_, day) => weekdayName(today.add({ days: day })));
  const start = (time.dayOfWeek - today.dayOfWeek + 7) % 7;
  return {
    wheels: [{ label: getLocale("Meeting_weekly"), rows, start }, ...timeWheels(time)],
    finalTime: ([day = 0, hour, quarter]) => timeOn(today.add({ days: day }), hour, quarter),
  };
}
