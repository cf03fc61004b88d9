import { Temporal } from "temporal-polyfill";
import { deviceZone } from "../../app/platform/device/deviceZone";

export interface CalendarEntry {
  /** The calendar identifies its entry by this id. */
  meetingId: string;
  title: string;
  /** "yyyy-MM-dd HH:mm:ss" in the device's time zone. */
  startTime: string;
  endTime: string;
  note?: string;
  /** 0 once, 1 daily, 2 weekly, 3 every two weeks, 4 monthly. */
  cycleType?: number;
}

/** A calendar file that adds, replaces or cancels the entry of a meeting. */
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
    // A later file replaces an earlier one.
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

/** Repeated meetings ignore summer time: they keep the phone's UTC offset at the first start. */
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

/**
 * In a month without that day, the meeting is on the last day. For 31 the rule is -1, because some calendars treat each
 * day of a list as a separate meeting.
 */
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
