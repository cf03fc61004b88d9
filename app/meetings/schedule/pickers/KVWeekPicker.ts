import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../../core/texts/KVLocale";
import { toQuarterHour } from "../../../core/time/wallClock";
import { weekdayName } from "../weekdayName";
import { type Picker, timeOn, timeWheels } from "./Picker";

/** The weekday and time of a weekly meeting. The wheel always begins with today. */
export function KVWeekPicker(current: Temporal.PlainDateTime, today: Temporal.PlainDate): Picker {
  const rows = Array.from({ length: 7 }, (_, day) => weekdayName(today.add({ days: day })));
  return {
    wheels: [{ label: getLocale("Meeting_weekly"), rows, start: 0 }, ...timeWheels(toQuarterHour(current))],
    finalTime: ([day = 0, hour, quarter]) => timeOn(today.add({ days: day }), hour, quarter),
  };
}
