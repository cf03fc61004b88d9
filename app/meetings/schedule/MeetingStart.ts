import { action, makeObservable, observable, observableRef, runInAction } from "mobx";
import { Temporal } from "temporal-polyfill";
import { type MeetingSummaryInfo, meeting_cycle } from "../../../protocol/generated/global_pb";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { timeZones } from "../../core/time/timeZones";
import { parseTime, timeText, toQuarterHour } from "../../core/time/wallClock";
import { onDayOfMonth } from "./onDayOfMonth";
import { KVDatePicker } from "./pickers/KVDatePicker";
import { KVDayPicker } from "./pickers/KVDayPicker";
import { KVMonthPicker } from "./pickers/KVMonthPicker";
import { KVWeekPicker } from "./pickers/KVWeekPicker";
import type { Picker } from "./pickers/Picker";
import { weekdayName } from "./weekdayName";

const { once, day, week, twiceweek, month } = meeting_cycle;

const full = "yyyy-MM-dd HH:mm:ss";

type Pick = (current: Temporal.PlainDateTime, today: Temporal.PlainDate) => Picker;

/** The repeat rules: how the user picks their start, and how the form shows it. */
const rules: Record<meeting_cycle, { pick: Pick; show: (time: Temporal.PlainDateTime) => string }> = {
  [once]: { pick: KVDatePicker, show: (time) => timeText(time, "yyyy-MM-dd HH:mm") },
  [day]: { pick: KVDayPicker, show: (time) => timeText(time, "HH:mm") },
  [week]: { pick: KVWeekPicker, show: showWeekly },
  [twiceweek]: { pick: KVWeekPicker, show: showWeekly },
  [month]: { pick: KVMonthPicker, show: showMonthly },
};

/**
 * When the meeting of a form begins. Each start stands on the service's clock, so that one which nobody changes goes back
 * as it came. Only to show and to pick it becomes a time of the form's clock: the phone's own for a repeating meeting,
 * that of the chosen zone for a single one.
 */
export class MeetingStart {
  cycle: meeting_cycle = once;
  /** As in "(UTC+08:00)". */
  zoneLabel = TimeUtil.getCurrentZone();
  zoneName = "";
  /** Each rule keeps its own; the two weekly ones share theirs. */
  private starts: Record<number, string>;
  /** The first begin of a monthly meeting, which may be shown on an earlier day, and the start that stands for it. */
  private readonly first: { begin: string; shownAs: string } | undefined;

  constructor(meeting?: MeetingSummaryInfo) {
    const begin = meeting?.beginTime ?? nextQuarter();
    this.starts = { [once]: begin, [day]: begin, [week]: begin, [month]: begin };
    makeObservable<MeetingStart, "starts">(
      this,
      {
        cycle: observable,
        zoneLabel: observable,
        zoneName: observable,
        starts: observableRef,
        setCycle: action,
        setZone: action,
        pick: action,
      },
      { name: "MeetingStart" },
    );
    if (!meeting) return;
    this.cycle = meeting.cycle in rules ? meeting.cycle : once;
    [this.zoneLabel, this.zoneName] = zoneOf(meeting.timeZone);
    if (this.cycle !== month || !meeting.orderBeginTime) return;
    const shownAs = timeText(onDayOfMonth(parseTime(begin), parseTime(meeting.orderBeginTime).day), full);
    this.first = { begin: meeting.orderBeginTime, shownAs };
    this.starts[month] = shownAs;
  }

  /** The name comes with the list of zones: the first of the phone's offset. */
  async nameZone(): Promise<void> {
    const zone = (await timeZones()).find(({ label }) => label === this.zoneLabel);
    if (zone && !this.zoneName) runInAction(() => (this.zoneName = zone.name));
  }

  get text(): string {
    return rules[this.cycle].show(this.toWall(this.start));
  }

  get picker(): Picker {
    const now = this.toWall(serviceTime());
    // What repeats has no start left today after a quarter to midnight.
    const today = this.cycle === once ? now : toQuarterHour(now);
    return rules[this.cycle].pick(this.toWall(this.start), today.toPlainDate());
  }

  /** What the service gets. A single meeting whose start has passed begins as soon as it can. */
  get beginTime(): string {
    if (this.cycle === once) return notPassed(this.start);
    return this.cycle === month && this.start === this.first?.shownAs ? this.first.begin : this.start;
  }

  setCycle(cycle: meeting_cycle): void {
    this.cycle = cycle;
  }

  /** The meeting begins at the same moment. Repeating ones keep to the phone's clock anyway. */
  setZone(label: string, name: string): void {
    if (this.cycle === once) this.start = notPassed(this.start);
    this.zoneLabel = label;
    this.zoneName = name;
  }

  /** Gets a time of the form's clock. */
  pick(time: Temporal.PlainDateTime): void {
    const text = timeText(time, full);
    const begin = this.isOnPhoneClock
      ? TimeUtil.localZoneToOtherZone(text, serverZone)
      : TimeUtil.convertCurrentZoneTime(text, this.zoneLabel, serverZone);
    this.start = this.cycle === once ? notPassed(begin) : begin;
  }

  private get start(): string {
    return this.starts[this.cycle === twiceweek ? week : this.cycle] as string;
  }

  private set start(begin: string) {
    this.starts = { ...this.starts, [this.cycle === twiceweek ? week : this.cycle]: begin };
  }

  /** A label names one offset for all year, while the phone knows of summer time. */
  private get isOnPhoneClock(): boolean {
    return this.cycle !== once || this.zoneLabel === TimeUtil.getCurrentZone();
  }

  private toWall(time: string): Temporal.PlainDateTime {
    return parseTime(
      this.isOnPhoneClock
        ? TimeUtil.otherZoneToLocalZone(time, serverZone)
        : TimeUtil.convertCurrentZoneTime(time, serverZone, this.zoneLabel),
    );
  }
}

/** Now, on the service's clock. */
function serviceTime(): string {
  return TimeUtil.convertCurrentZoneTime(Temporal.Now.instant().toString(), "UTC", serverZone);
}

/** Every zone's clock has its quarters at the same moments. */
function nextQuarter(): string {
  return timeText(toQuarterHour(parseTime(serviceTime())), full);
}

function notPassed(begin: string): string {
  return begin < serviceTime() ? nextQuarter() : begin;
}

/** Label and name of a text such as "(UTC+08:00)China Standard Time". One that names no zone stands for the service's. */
function zoneOf(text: string): [label: string, name: string] {
  const [, label, name = ""] = /^(\(UTC[+-](?:[01]\d|2[0-3]):[0-5]\d\))\s*(.*)/s.exec(text) ?? [];
  return label ? [label, name] : [serverZone, getLocale("Meeting_zone_bc")];
}

function showWeekly(time: Temporal.PlainDateTime): string {
  return `${weekdayName(time)}  ${timeText(time, "HH:mm")}`;
}

function showMonthly(time: Temporal.PlainDateTime): string {
  const gap = KVLocale.of().isZh ? "" : " ";
  const dayOfMonth = `${getLocale("Meeting_monthly")}${gap}${time.day}${getLocale("Meeting_day")}`;
  return `${dayOfMonth}  ${timeText(time, "HH:mm")}`;
}
