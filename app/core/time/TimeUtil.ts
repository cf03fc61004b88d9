import { Temporal } from "temporal-polyfill";
import { meetingsZone } from "../../../protocol/meetingsZone";
import { deviceZone } from "../../platform/device/deviceZone";
import { KVLocale } from "../texts/KVLocale";
import { inZone, parseTime, timeText, toQuarterHour } from "./wallClock";

/** The zone of the server's times. */
export const serverZone = `(UTC${meetingsZone})`;

const full = "yyyy-MM-dd HH:mm:ss";

/**
 * Formats times for people, and converts time texts between zones. A zone is written as "(UTC+08:00)".
 */
export const TimeUtil = {
  /** The device's time at a moment, given in milliseconds since 1970. */
  formatTime(epochMs: number, { pattern = "MM/dd/yyyy HH:mm", isIntegerMin = false } = {}): string {
    const time = inZone(Temporal.Instant.fromEpochMilliseconds(epochMs), deviceZone());
    return timeText(isIntegerMin ? toQuarterHour(time) : time, pattern);
  },

  /** The first midnight after a moment, in the device's zone. Both are in milliseconds since 1970. */
  getNextMidnight(epochMs: number): number {
    const today = Temporal.Instant.fromEpochMilliseconds(epochMs).toZonedDateTimeISO(deviceZone()).startOfDay();
    return today.add({ days: 1 }).startOfDay().epochMilliseconds;
  },

  /** The whole days from `earlier` to `later`. */
  getDurationBetweenTwoTime(later: string, earlier: string): number {
    return parseTime(earlier).until(parseTime(later), { largestUnit: "day" }).days;
  },

  getCurrentTime(): string {
    return Temporal.Now.plainDateISO(deviceZone()).toString();
  },

  /** The moment at which clocks in this zone show this time. */
  getMoment(time: string, zone: string): Temporal.Instant {
    return parseTime(time)
      .toZonedDateTime(offsetOf(zone) ?? "UTC")
      .toInstant();
  },

  /** Uses the device's offset at that time, which may differ from today's. */
  otherZoneToLocalZone(time: string, zone: string): string {
    return timeText(inZone(TimeUtil.getMoment(time, zone), deviceZone()), full);
  },

  /** The device's current offset, or that of another zone or moment. UTC itself is written "(UTC-00:00)". */
  getCurrentZone(moment = Temporal.Now.instant(), zone = deviceZone()): string {
    const minutes = moment.toZonedDateTimeISO(zone).offsetNanoseconds / 60e9;
    const twoDigits = (value: number) => String(Math.trunc(Math.abs(value))).padStart(2, "0");
    return `(UTC${minutes >= 60 ? "+" : "-"}${twoDigits(minutes / 60)}:${twoDigits(minutes % 60)})`;
  },

  getShowDuration(start: string, end: string): string {
    const seconds = Math.trunc(parseTime(start).until(parseTime(end)).total("second"));
    const minutes = Math.floor((seconds % 3600) / 60);
    const part = (value: number, unit: "Day_hour" | "Day_minute" | "Day_second") => `${value} ${KVLocale.value(unit)}`;
    if (seconds < 60) return part(seconds, "Day_second");
    if (seconds < 3600) return `${part(minutes, "Day_minute")} ${part(seconds % 60, "Day_second")}`;
    return `${part(Math.floor(seconds / 3600), "Day_hour")} ${part(minutes, "Day_minute")}`;
  },

  getHourAndMin(start: string, end: string): string {
    return `${timeText(parseTime(start), "HH:mm")} - ${timeText(parseTime(end), "HH:mm")}`;
  },

  getDateDay(time: string): string {
    if (TimeUtil.getTimeIsToday(time)) return KVLocale.value("Day_today");
    if (TimeUtil.getTimeIsYesterday(time)) return KVLocale.value("Day_yesterday");
    return timeText(parseTime(time), "yyyy/MM/dd");
  },

  getTimeIsToday(time: string): boolean {
    return parseTime(time).toPlainDate().equals(Temporal.Now.plainDateISO(deviceZone()));
  },

  getTimeIsYesterday(time: string): boolean {
    const dayAgo = Temporal.Now.zonedDateTimeISO(deviceZone()).subtract({ hours: 24 });
    return parseTime(time).toPlainDate().equals(dayAgo.toPlainDate());
  },

  /** From the start to the end, as in "23:30 - Next day00:30". Only the start follows the pattern. */
  formatDurationTime(start: string, seconds: number, { divider = " - ", pattern = "HH:mm" } = {}): string {
    const from = parseTime(start);
    const end = from.add({ seconds });
    const nextDay = end.day === from.day ? "" : KVLocale.value("Day_next_day");
    return `${timeText(from, pattern)}${divider}${nextDay}${timeText(end, "HH:mm")}`;
  },
};

/** The "+08:00" in "(UTC+08:00)". */
function offsetOf(zone: string): string | undefined {
  const [, hours, minutes] = /^\(?(?:UTC)?([+-]\d\d):?(\d\d)/.exec(zone) ?? [];
  return hours && `${hours}:${minutes}`;
}
