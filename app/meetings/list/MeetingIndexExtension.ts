import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { KVLogger } from "../../core/log/KVLogger";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";

/** A meeting as a list shows it. */
export interface TimedMeeting {
  meeting: MeetingSummaryInfo;
  /** "yyyy-MM-dd HH:mm:ss" on the clock that the list goes by. */
  begin: string;
}

/** The heading of a section. A date may head several, so the meeting below tells them apart. */
export interface MeetingDateItem {
  title: string;
  above: string;
}

export type MeetingListItem = MeetingDateItem | TimedMeeting;

/** Over and cancelled. */
const hidden = [3, 4];

const repeats: Record<number, TextKey | undefined> = {
  1: "Meeting_dayly",
  2: "Meeting_weekly",
  3: "Meeting_twice_week_split",
  4: "Meeting_monthly",
};

/** Turns the servers' lists into what people read. */
export const MeetingIndexExtension = {
  /**
   * Orders meetings by their begin, and puts that on the clock that the list goes by. That takes a quarter of a
   * millisecond for each, so it is done once for each answer. What has no readable begin is left out.
   */
  timedMeetings(meetings: readonly MeetingSummaryInfo[], clock: (serverTime: string) => string): TimedMeeting[] {
    const timed: TimedMeeting[] = [];
    for (const meeting of meetings) {
      try {
        timed.push({ meeting, begin: clock(meeting.beginTime) });
      } catch {
        KVLogger.logError(`Meeting ${meeting.meetingId} begins at "${meeting.beginTime}"`, "TMeeting");
      }
    }
    return timed.sort(
      ({ meeting: a }, { meeting: b }) => Number(a.beginTime > b.beginTime) - Number(a.beginTime < b.beginTime),
    );
  },

  /** What lies ahead, day by day; repeating meetings stand under their rule. */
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
