import { makeAutoObservable } from "mobx";
import { Temporal } from "temporal-polyfill";
import { type MeetingSummaryInfo, meeting_cycle } from "../../../protocol/generated/global_pb";
import { meetingsZone } from "../../../protocol/meetingsZone";
import { isZone, ownZone } from "../../../protocol/ownZone";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { type TimeZone, timeZoneAt, timeZonesAt } from "../../core/time/timeZones";
import { inZone, parseTime, timeText, toQuarterHour } from "../../core/time/wallClock";
import { deviceZone } from "../../platform/device/deviceZone";
import { KVDatePicker } from "./pickers/KVDatePicker";
import { KVDayPicker } from "./pickers/KVDayPicker";
import { KVMonthPicker } from "./pickers/KVMonthPicker";
import { KVWeekPicker } from "./pickers/KVWeekPicker";
import type { Picker } from "./pickers/Picker";
import { weekdayName } from "./weekdayName";

const { once, day, week, twiceweek, month } = meeting_cycle;

const full = "yyyy-MM-dd HH:mm:ss";

interface Rule {
  pick: (current: Temporal.PlainDateTime, today: Temporal.PlainDate) => Picker;
  show: (time: Temporal.PlainDateTime) => string;
  /** If this field differs, the user has picked another day. */
  dayBy?: "dayOfWeek" | "day";
}

/** The repeat rules: how the user picks their start, and how the form shows it. */
const rules: Record<meeting_cycle, Rule> = {
  [once]: { pick: KVDatePicker, show: (time) => timeText(time, "yyyy-MM-dd HH:mm") },
  [day]: { pick: KVDayPicker, show: (time) => timeText(time, "HH:mm") },
  [week]: { pick: KVWeekPicker, show: showWeekly, dayBy: "dayOfWeek" },
  [twiceweek]: { pick: KVWeekPicker, show: showWeekly, dayBy: "dayOfWeek" },
  [month]: { pick: KVMonthPicker, show: showMonthly, dayBy: "day" },
};

/**
 * The start of the meeting in the form, whose times are those of its zone. Changing the zone does not move a single
 * meeting; a repeating one keeps its hour.
 */
export class MeetingStart {
  cycle: meeting_cycle = once;
  /** As in "Europe/Berlin". Empty if the meeting has only the label below. */
  private zoneId: string;
  private readonly labelled: TimeZone;
  /** The start of a single meeting, in the service's time. */
  private single: string;
  /** The starts picked for repeating meetings. The two weekly rules share one. */
  private picks: Partial<Record<meeting_cycle, Temporal.PlainDateTime>> = {};
  /** The next start as received, in the service's time. */
  private readonly next: string;
  /** A saved repeating meeting: its rule, and its first start in its own zone. */
  private readonly series: { cycle: meeting_cycle; first: Temporal.PlainDateTime } | undefined;
  /** The start of a saved single meeting, as received. */
  private readonly saved: string | undefined;

  constructor(meeting?: MeetingSummaryInfo) {
    this.next = meeting?.beginTime ?? nextQuarter();
    this.single = this.next;
    this.saved = meeting?.cycle === once ? meeting.beginTime : undefined;
    this.labelled = labelledZone(meeting);
    this.zoneId = meeting ? knownZone(meeting) : deviceZone();
    // Values that depend on the clock are not cached: MobX can't see it change.
    makeAutoObservable(this, { picker: false, beginTime: false }, { name: "MeetingStart", deep: false });
    if (!meeting || meeting.cycle === once || !(meeting.cycle in rules)) return;
    this.cycle = meeting.cycle;
    const first = TimeUtil.getMoment(meeting.orderBeginTime || this.next, serverZone);
    // Without an id, the hour has moved with summer time since the first meeting.
    const { offset } = TimeUtil.getMoment(this.next, serverZone).toZonedDateTimeISO(this.clock);
    this.series = { cycle: meeting.cycle, first: inZone(first, meeting.timeZoneId ? this.clock : offset) };
  }

  /** As it is when the meeting begins: summer time has another offset and name. */
  get zone(): TimeZone {
    return this.zoneId ? timeZoneAt(this.moment, this.zoneId) : this.labelled;
  }

  /** The zones to pick from. */
  get zones(): TimeZone[] {
    return timeZonesAt(this.moment);
  }

  get text(): string {
    return rules[this.cycle].show(this.shown);
  }

  get picker(): Picker {
    const now = this.toWall(serviceTime());
    // After 23:45 a repeating meeting can't start today any more.
    const today = this.cycle === once ? now : toQuarterHour(now);
    return rules[this.cycle].pick(this.shown, today.toPlainDate());
  }

  /**
   * The start sent to the service. A repeating meeting sends that of its first meeting. If the user has changed only the
   * time of day, that meeting keeps its day.
   */
  get beginTime(): string {
    if (this.cycle === once) return this.notPassed(this.single);
    const { first, shown } = this;
    const { dayBy } = rules[this.cycle];
    const days = first && dayBy ? shown[dayBy] - first[dayBy] : 0;
    // On another day, a biweekly meeting stays in its weeks. Others begin on the next such day.
    if (!first || (days !== 0 && this.cycle !== twiceweek)) return this.seriesFrom(shown);
    return this.seriesFrom(first.add({ days }).withPlainTime(shown.toPlainTime()));
  }

  setCycle(cycle: meeting_cycle): void {
    this.cycle = cycle;
  }

  setZone(id: string): void {
    if (this.cycle === once) this.single = this.notPassed(this.single);
    else this.pick(this.shown);
    this.zoneId = id;
  }

  pick(time: Temporal.PlainDateTime): void {
    if (this.cycle === once) this.single = this.notPassed(this.fromWall(time));
    else this.picks = { ...this.picks, [shared(this.cycle)]: time };
  }

  /** A start that has passed becomes the next possible one, unless the meeting was saved with it. */
  private notPassed(begin: string): string {
    return begin < serviceTime() && begin !== this.saved ? nextQuarter() : begin;
  }

  /** The saved first start, unless the user has changed the rule. */
  private get first(): Temporal.PlainDateTime | undefined {
    return this.series?.cycle === this.cycle ? this.series.first : undefined;
  }

  private get shown(): Temporal.PlainDateTime {
    if (this.cycle === once) return this.toWall(this.single);
    return this.picks[shared(this.cycle)] ?? this.first ?? this.toWall(this.next);
  }

  /** The service's time in the form's zone. */
  private toWall(time: string): Temporal.PlainDateTime {
    return inZone(TimeUtil.getMoment(time, serverZone), this.clock);
  }

  private fromWall(time: Temporal.PlainDateTime): string {
    return timeText(inZone(time.toZonedDateTime(this.clock).toInstant(), meetingsZone), full);
  }

  /** If summer time skips the first start, the series starts earlier. Otherwise, all of it would be an hour late. */
  private seriesFrom(first: Temporal.PlainDateTime): string {
    const begin = this.fromWall(first);
    const earlier = this.cycle === month ? { years: 1 } : { days: 14 };
    return this.toWall(begin).equals(first) ? begin : this.fromWall(first.subtract(earlier));
  }

  private get clock(): string {
    return ownZone({ timeZone: this.labelled.label, timeZoneId: this.zoneId });
  }

  private get moment(): Temporal.Instant {
    return TimeUtil.getMoment(this.cycle === once ? this.single : this.next, serverZone);
  }
}

const shared = (cycle: meeting_cycle) => (cycle === twiceweek ? week : cycle);

/** Now, in the service's time. */
function serviceTime(): string {
  return timeText(inZone(Temporal.Now.instant(), meetingsZone), full);
}

/** Quarter hours fall on the same moments in every zone. */
function nextQuarter(): string {
  return timeText(toQuarterHour(parseTime(serviceTime())), full);
}

/** The zone as saved. Without a valid label, it is the service's. */
function labelledZone({ timeZone = "", timeZoneId: id = "" }: Partial<MeetingSummaryInfo> = {}): TimeZone {
  const [, label, name = ""] = /^(\(UTC[+-](?:[01]\d|2[0-3]):[0-5]\d\))\s*(.*)/s.exec(timeZone) ?? [];
  return label ? { id, label, name } : { id, label: serverZone, name: getLocale("Meeting_zone_bc") };
}

/**
 * The id of the meeting's zone, if this browser knows it. Older meetings have none, but most were planned here: if the
 * phone has their offset in winter or summer, they get the phone's zone.
 */
function knownZone(meeting: MeetingSummaryInfo): string {
  if (isZone(meeting.timeZoneId)) return meeting.timeZoneId;
  const year = serviceTime().slice(0, 4);
  const offsetOn = (day: string, zone: string) => parseTime(`${year}-${day}`).toZonedDateTime(zone).offset;
  const isHere = (day: string) => offsetOn(day, deviceZone()) === offsetOn(day, ownZone(meeting));
  return isHere("01-01") || isHere("07-01") ? deviceZone() : "";
}

function showWeekly(time: Temporal.PlainDateTime): string {
  return `${weekdayName(time)}  ${timeText(time, "HH:mm")}`;
}

function showMonthly(time: Temporal.PlainDateTime): string {
  const gap = KVLocale.of().isZh ? "" : " ";
  const dayOfMonth = `${getLocale("Meeting_monthly")}${gap}${time.day}${getLocale("Meeting_day")}`;
  return `${dayOfMonth}  ${timeText(time, "HH:mm")}`;
}
