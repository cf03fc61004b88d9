import { makeAutoObservable, runInAction } from "mobx";
import { Temporal } from "temporal-polyfill";
import { type MeetingSummaryInfo, meeting_cycle } from "../../../protocol/generated/global_pb";
import { nextBegin } from "../../../protocol/nextBegin";
import { unawaited } from "../../core/log/KVLogger";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { timeZones } from "../../core/time/timeZones";
import { parseTime, timeText, toQuarterHour } from "../../core/time/wallClock";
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
  /** What tells one day of the rule from another. */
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

/** A repeating meeting as it stands. */
interface Series {
  cycle: meeting_cycle;
  /** Its first begin, on the service's clock. */
  first: string;
  /** The day of the first begin with the hour of the next one, on the phone's clock. */
  shown: Temporal.PlainDateTime;
}

/**
 * When the meeting of a form begins. A single one keeps its moment while the user goes from zone to zone. Repeating ones
 * keep to the phone's clock. What nobody changes goes back as it came.
 */
export class MeetingStart {
  cycle: meeting_cycle = once;
  /** As in "(UTC+08:00)". */
  zoneLabel = "";
  zoneName = "";
  /** The begin of a single meeting, on the service's clock. */
  private single: string;
  /** What the user has picked for repeating ones, on the phone's clock. The two weekly rules share theirs. */
  private picks: Partial<Record<meeting_cycle, Temporal.PlainDateTime>> = {};
  /** The next begin as the form got it, on the service's clock. */
  private readonly next: string;
  private readonly series: Series | undefined;

  constructor(meeting?: MeetingSummaryInfo) {
    this.next = meeting?.beginTime ?? nextQuarter();
    this.single = this.next;
    // What depends on the phone's clock and zone is never cached: no store tells when those change.
    const fresh = { text: false, picker: false, beginTime: false, shown: false, isOnPhoneClock: false };
    makeAutoObservable<MeetingStart, "shown" | "isOnPhoneClock">(this, fresh, { name: "MeetingStart", deep: false });
    if (!meeting) {
      this.enterPhoneZone();
      return;
    }
    [this.zoneLabel, this.zoneName] = zoneOf(meeting.timeZone);
    this.setCycle(meeting.cycle in rules ? meeting.cycle : once);
    if (this.cycle === once) return;
    const first = meeting.orderBeginTime || this.next;
    const shown = parseTime(TimeUtil.convertCurrentZoneTime(first, serverZone, phoneZoneAt(this.next)));
    this.series = { cycle: this.cycle, first, shown };
  }

  get text(): string {
    return rules[this.cycle].show(this.shown);
  }

  get picker(): Picker {
    const now = this.toWall(serviceTime());
    // What repeats has no start left today after a quarter to midnight.
    const today = this.cycle === once ? now : toQuarterHour(now);
    return rules[this.cycle].pick(this.shown, today.toPlainDate());
  }

  /**
   * What the service gets. A single meeting whose start has passed begins as soon as it can. Of a repeating one it is the
   * first begin: while the user leaves rule and day alone, that moves by as much as the next meeting does.
   */
  get beginTime(): string {
    if (this.cycle === once) return notPassed(this.single);
    const { own, picked } = this;
    if (!picked) return own?.first ?? this.next;
    const { dayBy } = rules[this.cycle];
    if (!own || (dayBy && picked[dayBy] !== own.shown[dayBy])) return this.firstBegin(picked);
    const moved = own.shown.withPlainTime(picked.toPlainTime());
    return moved.equals(own.shown) ? own.first : this.firstBegin(moved);
  }

  setCycle(cycle: meeting_cycle): void {
    this.cycle = cycle;
    // A label names one offset for all year. By that of winter, a day of summer has another hour here than in the list.
    if (cycle === once && isOfOtherSeason(this.zoneLabel)) this.enterPhoneZone();
  }

  /** The meeting begins at the same moment. Repeating ones keep to the phone's clock anyway. */
  setZone(label: string, name: string): void {
    if (this.cycle === once) this.single = notPassed(this.single);
    this.zoneLabel = label;
    this.zoneName = name;
  }

  /** Gets a time of the form's clock. */
  pick(time: Temporal.PlainDateTime): void {
    if (this.cycle !== once) {
      this.picks = { ...this.picks, [shared(this.cycle)]: time };
      return;
    }
    const text = timeText(time, full);
    this.single = notPassed(
      this.isOnPhoneClock
        ? TimeUtil.localZoneToOtherZone(text, serverZone)
        : TimeUtil.convertCurrentZoneTime(text, this.zoneLabel, serverZone),
    );
  }

  /** The name comes with the list of zones: the first of the phone's offset. */
  private enterPhoneZone(): void {
    this.zoneLabel = TimeUtil.getCurrentZone();
    this.zoneName = "";
    const naming = async () => {
      const zone = (await timeZones()).find(({ label }) => label === this.zoneLabel);
      if (zone && !this.zoneName) runInAction(() => (this.zoneName = zone.name));
    };
    unawaited(naming(), "TMeeting");
  }

  private get picked(): Temporal.PlainDateTime | undefined {
    return this.picks[shared(this.cycle)];
  }

  /** The meeting as it stands, while its rule is not changed. */
  private get own(): Series | undefined {
    return this.series?.cycle === this.cycle ? this.series : undefined;
  }

  /** The start on the form's clock. */
  private get shown(): Temporal.PlainDateTime {
    if (this.cycle === once) return this.toWall(this.single);
    return this.picked ?? this.own?.shown ?? this.toWall(this.next);
  }

  /** The hour is meant for the first meeting to come: the clocks may change between the picked day and that one. */
  private firstBegin(time: Temporal.PlainDateTime): string {
    const inZone = (zone: string) => TimeUtil.convertCurrentZoneTime(timeText(time, full), zone, serverZone);
    const plan = { begin: inZone(TimeUtil.getCurrentZone()), duration: 0, cycle: this.cycle, timeZone: this.zoneLabel };
    const next = nextBegin(plan, parseTime(serviceTime()));
    return inZone(phoneZoneAt(timeText(next, full)));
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

const shared = (cycle: meeting_cycle) => (cycle === twiceweek ? week : cycle);

/** The phone's zone at a time of the service's clock. */
function phoneZoneAt(time: string): string {
  return TimeUtil.getCurrentZone(TimeUtil.getMoment(time, serverZone));
}

/** Whether this is the phone's offset in another part of the year. */
function isOfOtherSeason(zone: string): boolean {
  const year = serviceTime().slice(0, 4);
  return zone !== TimeUtil.getCurrentZone() && [`${year}-01-01`, `${year}-07-01`].map(phoneZoneAt).includes(zone);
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
