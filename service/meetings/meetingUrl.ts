import { meeting_cycle } from "../../protocol/generated/global_pb";
import { hidePassword } from "../../protocol/meetingLink";
import type { Settings } from "../ground/settings";
import { momentOf, readTime } from "../store/clock";
import { type Meeting, templateOf } from "../store/meetings";

/** The page that invites to a meeting and opens the app. */
export function meetingUrl({ siteOrigin, linkKey }: Settings, meeting: Meeting): string {
  const { joinpasswd } = templateOf(meeting);
  const password = joinpasswd && encodeURIComponent(hidePassword(joinpasswd, linkKey));
  return `${siteOrigin}/meeting-share?meetingid=${meeting.number}&pwd=${password}${timeOf(meeting)}`;
}

/** The page shows the time in the reader's time zone. A repeating meeting would soon show a past one. */
function timeOf({ begin, duration, cycle }: Meeting): string {
  const time = cycle === meeting_cycle.once ? readTime(begin) : undefined;
  return time ? `&starttime=${momentOf(time)}&duration=${duration}` : "";
}
