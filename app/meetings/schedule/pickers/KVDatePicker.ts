import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../../core/texts/KVLocale";
import { toQuarterHour } from "../../../core/time/wallClock";
import { type Picker, timeOn, timeWheels } from "./Picker";

const days = 366;

/** The begin of a single meeting: today or one of the next 365 days, and a time. */
export function KVDatePicker(current: Temporal.PlainDateTime, today: Temporal.PlainDate): Picker {
  const time = toQuarterHour(current);
  const ahead = today.until(time.toPlainDate()).days;
  const rows = Array.from({ length: days }, (_, day) => today.add({ days: day }).toString());
  const start = ahead > 0 && ahead < days ? ahead : 0;
  return {
    wheels: [{ label: getLocale("Meeting_start_time"), rows, start, share: 2 }, ...timeWheels(time)],
    finalTime: ([day = 0, hour, quarter]) => timeOn(today.add({ days: day }), hour, quarter),
  };
}
