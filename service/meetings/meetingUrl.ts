import { hidePassword } from "../../protocol/meetingLink";
import type { Settings } from "../ground/settings";
import { type Meeting, templateOf } from "../store/meetings";

/** The page that invites to a meeting and opens the app. */
export function meetingUrl({ siteOrigin, linkKey }: Settings, meeting: Meeting): string {
  const { joinpasswd } = templateOf(meeting);
  const password = joinpasswd && encodeURIComponent(hidePassword(joinpasswd, linkKey));
  return `${siteOrigin}/meeting-share?meetingid=${meeting.number}&pwd=${password}`;
}
