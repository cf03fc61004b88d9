import { Temporal } from "temporal-polyfill";

/**
 * Reads a time text such as "2026-03-01 09:30:00"; a date alone means midnight. A text with its own zone is
 * converted to UTC. Throws a `RangeError` for anything else.
 */
export function parseTime(text: string): Temporal.PlainDateTime {
  if (/[T ]\d.*(Z|[+-]\d\d(:?\d\d)?)$/i.test(text)) return inZone(Temporal.Instant.from(text), "UTC");
  return Temporal.PlainDateTime.from(text);
}

/** Writes a time by a pattern of y, M, d, H, m and s, such as "yyyy/MM/dd HH:mm". */
export function timeText(time: Temporal.PlainDateTime, pattern: string): string {
  const parts: Record<string, number> = {
    y: time.year,
    M: time.month,
    d: time.day,
    H: time.hour,
    m: time.minute,
    s: time.second,
  };
  return pattern.replace(/([yMdHms])\1*/g, (run, letter) => String(parts[letter]).padStart(run.length, "0"));
}

/** Rounds up to the next quarter of an hour. The minutes 0, 15, 30 and 45 stay; seconds are dropped. */
export function toQuarterHour(time: Temporal.PlainDateTime): Temporal.PlainDateTime {
  const minutes = Math.ceil(time.minute / 15) * 15;
  return time.round({ smallestUnit: "hour", roundingMode: "floor" }).add({ minutes });
}

export function inZone(moment: Temporal.Instant, zone: string): Temporal.PlainDateTime {
  return moment.toZonedDateTimeISO(zone).toPlainDateTime();
}
