import { getLocale, KVLocale } from "../core/texts/KVLocale";
import { parseTime, timeText } from "../core/time/wallClock";

/** Monday first. */
const enNumberMap = ["Mon.", "Tues.", "Wed.", "Thur.", "Fri.", "Sat.", "Sun."];
const zhNumberMap = ["一", "二", "三", "四", "五", "六", "日"];

/** Says in a few letters when a repeating meeting takes place. */
export const MeetingListExtension = {
  /** The day of the week or of the month. Empty for daily and single meetings. */
  cycleString(cycle: number, startTime: string): string {
    const { dayOfWeek, day } = parseTime(startTime);
    if (cycle === 4) return `${day}${getLocale("Meeting_day_th")}`;
    if (cycle !== 2 && cycle !== 3) return "";
    return KVLocale.of().isZh ? `周${zhNumberMap[dayOfWeek - 1]}` : `${enNumberMap[dayOfWeek - 1]}`;
  },

  timeString: (startTime: string): string => timeText(parseTime(startTime), "HH:mm"),
};
