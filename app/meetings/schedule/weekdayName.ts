import type { Temporal } from "temporal-polyfill";
import { getLocale } from "../../core/texts/KVLocale";

const names = [
  "Meeting_monday",
  "Meeting_tuesday",
  "Meeting_wednesday",
  "Meeting_thursday",
  "Meeting_friday",
  "Meeting_saturday",
  "Meeting_sunday",
] as const;

export function weekdayName({ dayOfWeek }: Temporal.PlainDate | Temporal.PlainDateTime): string {
  return getLocale(names[dayOfWeek - 1] as (typeof names)[number]);
}
