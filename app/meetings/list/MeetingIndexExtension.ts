import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { KVLogger } from "../../core/log/KVLogger";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";

/** A meeting as a list shows it. */
export interface TimedMeeting {
  meeting: MeetingSummaryInfo;
  /** "yyyy-MM-dd HH:mm:ss" in the device's time zone. */
  begin: string;
}

/** The heading of a section. */
export interface MeetingDateItem {
  title: string;
  /** The id of the first meeting below. Identifies the heading, since several sections may have the same title. */
  above: string;
}

export type MeetingListItem = MeetingDateItem | TimedMeeting;

/** Ended and cancelled. */
const hidden = [3, 4];

const repeats: Record<number, TextKey | undefined> = {
  1: "Meeting_dayly",
  2: "Meeting_weekly",
  3: "Meeting_twice_week_split",
  4: "Meeting_monthly",
};

/** Sorts the servers' lists and divides them into sections. */
export const MeetingIndexExtension = {
  /**
   * Sorts meetings by their start, converted to the device's time zone. The conversion takes 0.25 ms per meeting, so it
   * is done once per answer. Meetings with an unreadable start are left out.
   */
  timedMeetings(meetings: readonly MeetingSummaryInfo[]): TimedMeeting[] {
    const timed: TimedMeeting[] = [];
    for (const meeting of meetings) {
      try {
        timed.push({ meeting, begin: TimeUtil.otherZoneToLocalZone(meeting.beginTime, serverZone) });
      } catch {
        KVLogger.logError(`Meeting ${meeting.meetingId} begins at "${meeting.beginTime}"`, "TMeeting");
      }
    }
    return timed.sort(
      ({ meeting: a }, { meeting: b }) => Number(a.beginTime > b.beginTime) - Number(a.beginTime < b.beginTime),
    );
  },

  /** Upcoming meetings by day, repeating meetings by their rule. */
  formarttedMeetingList: (meetings: readonly TimedMeeting[]): MeetingListItem[] =>
    inSections(
      meetings.filter(({ meeting }) => !hidden.includes(meeting.status)),
      ({ meeting, begin }) => (meeting.cycle === 0 ? begin.slice(5, 10).replace("-", "/") : ruleOf(meeting)),
    ),

  cycleMeetings: (meetings: readonly TimedMeeting[]): MeetingListItem[] =>
    inSections(meetings, ({ meeting }) => ruleOf(meeting)),
};

function ruleOf({ cycle }: MeetingSummaryInfo): string {
  const key = repeats[cycle];
  return key ? getLocale(key) : "";
}

function inSections(meetings: readonly TimedMeeting[], titleOf: (meeting: TimedMeeting) => string): MeetingListItem[] {
  let last: string | undefined;
  return meetings.flatMap((timed) => {
    const title = titleOf(timed);
    if (title === last) return [timed];
    last = title;
    return [{ title, above: timed.meeting.meetingId }, timed];
  });
}
