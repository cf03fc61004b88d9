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

/** Meetings repeat on this clock, wherever their members are. */
const meetingZone = "+08:00";

const zone = [
  "BEGIN:VTIMEZONE",
  "TZID:Meetings",
  "BEGIN:STANDARD",
  "DTSTART:19700101T000000",
  "TZOFFSETFROM:+0800",
  "TZOFFSETTO:+0800",
  "END:STANDARD",
  "END:VTIMEZONE",
];

/** A calendar file that adds or replaces the entry of a meeting, or takes it away. */
export function calendarFile(entry: CalendarEntry, action: "keep" | "cancel"): string {
  const { meetingId, title, startTime, endTime, note = "", cycleType = 0 } = entry;
  const now = Temporal.Now.instant();
  const begin = onMeetingClock(startTime);
  const rule = repeatRule(cycleType, begin.day);
  const lines = [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Kestova//Meetings//EN",
    `METHOD:${action === "keep" ? "PUBLISH" : "CANCEL"}`,
    ...zone,
    "BEGIN:VEVENT",
    `UID:${meetingId}@kestova`,
    // A later file wins over an earlier one.
    `SEQUENCE:${Math.floor(now.epochMilliseconds / 1000)}`,
    `DTSTAMP:${timeText(now.toZonedDateTimeISO("UTC").toPlainDateTime())}Z`,
    `DTSTART;TZID=Meetings:${timeText(begin)}`,
    `DTEND;TZID=Meetings:${timeText(onMeetingClock(endTime))}`,
    ...(rule ? [`RRULE:${rule}`] : []),
    `SUMMARY:${escaped(title)}`,
    ...(note ? [`DESCRIPTION:${escaped(note)}`] : []),
    `STATUS:${action === "keep" ? "CONFIRMED" : "CANCELLED"}`,
    "END:VEVENT",
    "END:VCALENDAR",
  ];
  return `${lines.map(folded).join("\r\n")}\r\n`;
}

function onMeetingClock(time: string): Temporal.PlainDateTime {
  return Temporal.PlainDateTime.from(time).toZonedDateTime(deviceZone()).withTimeZone(meetingZone).toPlainDateTime();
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
      // A month without that day has the meeting on its last.
      return `FREQ=MONTHLY;BYMONTHDAY=${[28, 29, 30, 31].filter((last) => last <= day).join(",") || day};BYSETPOS=-1`;
    default:
      return undefined;
  }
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
