import { Temporal } from "temporal-polyfill";
import { deviceZone } from "../../app/platform/device/deviceZone";

export interface CalendarEntry {
  /** The calendar finds its entry again by the meeting's number. */
  meetingId: string;
  title: string;
  /** "yyyy-MM-dd HH:mm:ss" in the device's time zone. */
  startTime: string;
  endTime: string;
  note?: string;
  /** 0 once, 1 daily, 2 weekly, 3 every two weeks, 4 monthly. */
  cycleType?: number;
}

/** A calendar file that adds or replaces the entry of a meeting, or takes it away. */
export function calendarFile(entry: CalendarEntry, action: "keep" | "cancel"): string {
  const { meetingId, title, startTime, endTime, note = "", cycleType = 0 } = entry;
  const now = Temporal.Now.instant();
  const begin = Temporal.PlainDateTime.from(startTime).toZonedDateTime(deviceZone());
  const { offset } = begin;
  const end = Temporal.PlainDateTime.from(endTime).toZonedDateTime(deviceZone()).withTimeZone(offset);
  const rule = repeatRule(cycleType, begin.day);
  const lines = [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Kestova//Meetings//EN",
    `METHOD:${action === "keep" ? "PUBLISH" : "CANCEL"}`,
    ...zoneOf(offset),
    "BEGIN:VEVENT",
    `UID:${meetingId}@kestova`,
    // A later file wins over an earlier one.
    `SEQUENCE:${Math.floor(now.epochMilliseconds / 1000)}`,
    `DTSTAMP:${timeText(now.toZonedDateTimeISO("UTC").toPlainDateTime())}Z`,
    `DTSTART;TZID=Meetings:${timeText(begin.toPlainDateTime())}`,
    `DTEND;TZID=Meetings:${timeText(end.toPlainDateTime())}`,
    ...(rule ? [`RRULE:${rule}`] : []),
    `SUMMARY:${escaped(title)}`,
    ...(note ? [`DESCRIPTION:${escaped(note)}`] : []),
    `STATUS:${action === "keep" ? "CONFIRMED" : "CANCELLED"}`,
    "END:VEVENT",
    "END:VCALENDAR",
  ];
  return `${lines.map(folded).join("\r\n")}\r\n`;
}

/** Meetings repeat on a clock without summer time: the one that the phone has at the first begin. */
function zoneOf(offset: string): string[] {
  const written = offset.replace(":", "");
  return [
    "BEGIN:VTIMEZONE",
    "TZID:Meetings",
    "BEGIN:STANDARD",
    "DTSTART:19700101T000000",
    `TZOFFSETFROM:${written}`,
    `TZOFFSETTO:${written}`,
    "END:STANDARD",
    "END:VTIMEZONE",
  ];
}

function repeatRule(cycleType: number, day: number): string | undefined {
  switch (cycleType) {
    case 1:
      return "FREQ=DAILY";
    case 2:
      return "FREQ=WEEKLY";
    case 3:
      return "FREQ=WEEKLY;INTERVAL=2";
    case 4:
      return `FREQ=MONTHLY;BYMONTHDAY=${monthDays(day)}`;
    default:
      return undefined;
  }
}

/** A month without that day has the meeting on its last. Some calendars take each day of a list for one of its own. */
function monthDays(day: number): string {
  if (day === 31) return "-1";
  return day <= 28 ? String(day) : `${[28, 29, 30].filter((last) => last <= day).join(",")};BYSETPOS=-1`;
}

function timeText(time: Temporal.PlainDateTime): string {
  return time.toString({ smallestUnit: "second" }).replaceAll(/[-:]/g, "");
}

function escaped(text: string): string {
  return text.replaceAll(/[\\;,]/g, "\\$&").replaceAll(/\r?\n/g, "\\n");
}

/** Lines have at most 75 bytes, and a character at most four. */
function folded(line: string): string {
  return line.length <= 75 && !/[^ -~]/.test(line) ? line : (line.match(/.{1,18}/gu) ?? []).join("\r\n ");
}
