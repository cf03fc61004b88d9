import { Temporal } from "temporal-polyfill";

export interface CalendarEntry {
  /** The calendar identifies its entry by this id. */
  meetingId: string;
  title: string;
  /** "yyyy-MM-dd HH:mm:ss" in the zone below. */
  startTime: string;
  endTime: string;
  /** The zone in which a repeated meeting keeps its hour: "Europe/Berlin", or an offset such as "+01:00". */
  timeZone: string;
  note?: string;
  /** 0 once, 1 daily, 2 weekly, 3 every two weeks, 4 monthly. */
  cycleType?: number;
}

/** A calendar file that adds, replaces or cancels the entry of a meeting. */
export function calendarFile(entry: CalendarEntry, action: "keep" | "cancel"): string {
  const { meetingId, title, startTime, endTime, timeZone, note = "", cycleType = 0 } = entry;
  const now = Temporal.Now.instant();
  const begin = Temporal.PlainDateTime.from(startTime);
  // A colon would end the zone's name.
  const zone = timeZone.replace(/^([+-]\d\d):?/, "UTC$1");
  const rule = repeatRule(cycleType, begin.day);
  const lines = [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Kestova//Meetings//EN",
    `METHOD:${action === "keep" ? "PUBLISH" : "CANCEL"}`,
    "BEGIN:VTIMEZONE",
    `TZID:${zone}`,
    ...clockChanges(begin.toZonedDateTime(timeZone)),
    "END:VTIMEZONE",
    "BEGIN:VEVENT",
    `UID:${meetingId}@kestova`,
    // A later file replaces an earlier one.
    `SEQUENCE:${Math.floor(now.epochMilliseconds / 1000)}`,
    `DTSTAMP:${timeText(now.toZonedDateTimeISO("UTC").toPlainDateTime())}Z`,
    // Every METHOD requires an organiser, with an address. This one gets no mail.
    "ORGANIZER;CN=Kestova:mailto:noreply@kestova.invalid",
    `DTSTART;TZID=${zone}:${timeText(begin)}`,
    `DTEND;TZID=${zone}:${timeText(Temporal.PlainDateTime.from(endTime))}`,
    ...(rule ? [`RRULE:${rule}`] : []),
    `SUMMARY:${escaped(title)}`,
    ...(note ? [`DESCRIPTION:${escaped(note)}`] : []),
    `STATUS:${action === "keep" ? "CONFIRMED" : "CANCELLED"}`,
    "END:VEVENT",
    "END:VCALENDAR",
  ];
  return `${lines.map(folded).join("\r\n")}\r\n`;
}

/** When the zone's clocks change, from the last time before the meeting on. */
function clockChanges(begin: Temporal.ZonedDateTime): string[] {
  const [last, next] = [begin.getTimeZoneTransition("previous"), begin.getTimeZoneTransition("next")];
  if (last && next) return [last, next].flatMap(yearlyChange);
  const offset = begin.offset.replace(":", "");
  return [
    "BEGIN:STANDARD",
    "DTSTART:19700101T000000",
    `TZOFFSETFROM:${offset}`,
    `TZOFFSETTO:${offset}`,
    "END:STANDARD",
  ];
}

/** Each year on the same weekday of the month. Some calendars ignore changes that are listed by date. */
function yearlyChange(change: Temporal.ZonedDateTime): string[] {
  const before = change.subtract({ seconds: 1 });
  const time = change.withTimeZone(before.offset).toPlainDateTime();
  const kind = change.offsetNanoseconds > before.offsetNanoseconds ? "DAYLIGHT" : "STANDARD";
  const week = time.day + 7 > time.daysInMonth ? -1 : Math.ceil(time.day / 7);
  const weekday = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"][time.dayOfWeek - 1];
  return [
    `BEGIN:${kind}`,
    `DTSTART:${timeText(time)}`,
    `RRULE:FREQ=YEARLY;BYMONTH=${time.month};BYDAY=${week}${weekday}`,
    `TZOFFSETFROM:${before.offset.replace(":", "")}`,
    `TZOFFSETTO:${change.offset.replace(":", "")}`,
    `END:${kind}`,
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
