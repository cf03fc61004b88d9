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

/** A repeating meeting as saved. */
interface Series {
  cycle: meeting_cycle;
  /** The start of the first meeting, in the service's time. */
  first: string;
  /** The first meeting's day with the next meeting's time of day, in the phone's time. */
  shown: Temporal.PlainDateTime;
}

/**
 * The start of the meeting in the form. Changing the zone does not move a single meeting. Repeating meetings use the
 * phone's time. An unchanged start is sent back exactly as received.
 */
export class MeetingStart {
  cycle: meeting_cycle = once;
  /** As in "(UTC+08:00)". */
  zoneLabel = "";
  zoneName = "";
  /** The zone is the user's choice, so it stays. */
  private hasChosenZone = false;
  /** The start of a single meeting, in the service's time. */
  private single: string;
  /** The starts picked for repeating meetings, in the phone's time. The two weekly rules share one. */
  private picks: Partial<Record<meeting_cycle, Temporal.PlainDateTime>> = {};
  /** The next start as received, in the service's time. */
  private readonly next: string;
  private readonly series: Series | undefined;
  /** The start of a saved single meeting, as received. */
  private readonly saved: string | undefined;

  constructor(meeting?: MeetingSummaryInfo) {
    this.next = meeting?.beginTime ?? nextQuarter();
    this.single = this.next;
    this.saved = meeting?.cycle === once ? meeting.beginTime : undefined;
    // Values that depend on the phone's clock or zone are not cached: MobX can't see those change.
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
    const { own, picked } = this;
    if (!picked) return own?.first ?? this.next;
    const { dayBy } = rules[this.cycle];
    const days = own && dayBy ? picked[dayBy] - own.shown[dayBy] : 0;
    // On another day, a biweekly meeting stays in its weeks. Others begin on the next such day.
    if (!own || (days !== 0 && this.cycle !== twiceweek)) return this.firstBegin(picked);
    const moved = own.shown.add({ days }).withPlainTime(picked.toPlainTime());
    return moved.equals(own.shown) ? own.first : this.firstBegin(moved);
  }

  setCycle(cycle: meeting_cycle): void {
    this.cycle = cycle;
    // A label has a fixed offset. With winter's offset, a summer meeting would show another hour here than in the list.
    if (cycle === once && !this.hasChosenZone && isOfOtherSeason(this.zoneLabel)) this.enterPhoneZone();
  }

  /** The meeting still starts at the same moment. Repeating meetings always use the phone's time. */
  setZone(label: string, name: string): void {
    if (this.cycle === once) this.single = this.notPassed(this.single);
    this.zoneLabel = label;
    this.zoneName = name;
    this.hasChosenZone = true;
  }

  /** Takes a time in the form's zone. */
  pick(time: Temporal.PlainDateTime): void {
    if (this.cycle !== once) {
      this.picks = { ...this.picks, [shared(this.cycle)]: time };
      return;
    }
    const text = timeText(time, full);
    this.single = this.notPassed(
      this.isOnPhoneClock
        ? TimeUtil.localZoneToOtherZone(text, serverZone)
        : TimeUtil.convertCurrentZoneTime(text, this.zoneLabel, serverZone),
    );
  }

  /** The name is set when the zones are loaded. It is that of the first zone with the phone's offset. */
  private enterPhoneZone(): void {
    this.zoneLabel = TimeUtil.getCurrentZone();
    this.zoneName = "";
    const naming = async () => {
      const zone = (await timeZones()).find(({ label }) => label === this.zoneLabel);
      if (zone && !this.zoneName) runInAction(() => (this.zoneName = zone.name));
    };
    unawaited(naming(), "TMeeting");
  }

  /** A start that has passed becomes the next possible one, unless the meeting was saved with it. */
  private notPassed(begin: string): string {
    return begin < serviceTime() && begin !== this.saved ? nextQuarter() : begin;
  }

  private get picked(): Temporal.PlainDateTime | undefined {
    return this.picks[shared(this.cycle)];
  }

  /** The saved meeting, unless the user has changed its rule. */
  private get own(): Series | undefined {
    return this.series?.cycle === this.cycle ? this.series : undefined;
  }

  /** The start in the form's zone. */
  private get shown(): Temporal.PlainDateTime {
    if (this.cycle === once) return this.toWall(this.single);
    return this.picked ?? this.own?.shown ?? this.toWall(this.next);
  }

  /** The picked hour applies to the next meeting: summer time may start or end between the picked day and that one. */
  private firstBegin(time: Temporal.PlainDateTime): string {
    const inZone = (zone: string) => TimeUtil.convertCurrentZoneTime(timeText(time, full), zone, serverZone);
    const plan = { begin: inZone(TimeUtil.getCurrentZone()), duration: 0, cycle: this.cycle, timeZone: this.zoneLabel };
    const next = nextBegin(plan, parseTime(serviceTime()));
    return inZone(phoneZoneAt(timeText(next, full)));
  }

  /** Whether times are in the phone's zone. That has summer time, while a label has a fixed offset. */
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

/** The phone's zone at a time given in the service's time. */
function phoneZoneAt(time: string): string {
  return TimeUtil.getCurrentZone(TimeUtil.getMoment(time, serverZone));
}

/** Whether this is the phone's offset in another part of the year. */
function isOfOtherSeason(zone: string): boolean {
  const year = serviceTime().slice(0, 4);
  return zone !== TimeUtil.getCurrentZone() && [`${year}-01-01`, `${year}-07-01`].map(phoneZoneAt).includes(zone);
}

/** Now, in the service's time. */
function serviceTime(): string {
  return TimeUtil.convertCurrentZoneTime(Temporal.Now.instant().toString(), "UTC", serverZone);
}

/** Quarter hours fall on the same moments in every zone. */
function nextQuarter(): string {
  return timeText(toQuarterHour(parseTime(serviceTime())), full);
}

/** Label and name of a text such as "(UTC+08:00)China Standard Time". Without a valid label, the service's zone. */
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
