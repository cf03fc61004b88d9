import type { Temporal } from "temporal-polyfill";
import { toQuarterHour } from "../../../core/time/wallClock";
import { type Picker, timeOn, timeWheels } from "./Picker";

/** The time of a daily meeting, from today on. */
export function KVDayPicker(current: Temporal.PlainDateTime, today: Temporal.PlainDate): Picker {
  return {
    wheels: timeWheels(toQuarterHour(current)),
    finalTime: ([hour, quarter]) => timeOn(today, hour, quarter),
  };
}
