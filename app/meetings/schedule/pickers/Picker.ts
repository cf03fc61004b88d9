import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../../core/texts/KVLocale";

/** One wheel: its rows' texts and the row selected at first. */
interface PickerWheel {
  label: string;
  rows: readonly string[];
  start: number;
  share?: number;
  behind?: string;
}

/** The wheels of a sheet, and the value of the selected rows. */
export interface Picker<Value = Temporal.PlainDateTime> {
  readonly wheels: readonly PickerWheel[];
  /** Gets the chosen row of each wheel. */
  finalTime(rows: readonly number[]): Value;
}

export const rowsPerHour = 4;

const twoDigits = (count: number, step = 1) =>
  Array.from({ length: count }, (_, row) => String(row * step).padStart(2, "0"));

/** The wheels for 24 hours and their quarters. */
export function hourWheels(hour: number, quarter: number): [PickerWheel, PickerWheel] {
  return [
    { label: getLocale("Day_hour"), rows: twoDigits(24), start: hour },
    { label: getLocale("Day_minute_unit"), rows: twoDigits(rowsPerHour, 60 / rowsPerHour), start: quarter },
  ];
}

/** The wheels for a time of day, which must be on a quarter hour. */
export const timeWheels = ({ hour, minute }: Temporal.PlainDateTime) => hourWheels(hour, (minute * rowsPerHour) / 60);

export function timeOn(day: Temporal.PlainDate, hour = 0, quarter = 0): Temporal.PlainDateTime {
  return day.toPlainDateTime({ hour, minute: (quarter * 60) / rowsPerHour });
}
