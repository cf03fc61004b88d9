import { getLocale } from "../../../core/texts/KVLocale";
import { hourWheels, type Picker, rowsPerHour } from "./Picker";

const secondsPerRow = 3600 / rowsPerHour;

/** How long a meeting takes, in seconds: less than a day, in steps of 15 minutes. */
export function KVTimePicker(seconds: number): Picker<number> {
  const quarters = Math.min(24 * rowsPerHour - 1, Math.round(seconds / secondsPerRow));
  const [hours, minutes] = hourWheels(Math.floor(quarters / rowsPerHour), quarters % rowsPerHour);
  return {
    wheels: [
      { ...hours, behind: getLocale("Day_hour") },
      { ...minutes, behind: getLocale("Day_minute_unit") },
    ],
    finalTime: ([hour = 0, quarter = 0]) => (hour * rowsPerHour + quarter) * secondsPerRow,
  };
}
