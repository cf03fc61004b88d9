import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { getLocale } from "../../core/texts/KVLocale";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { UConfigModel } from "../../session/remoteConfig/UConfigModel";
import { downloadLink } from "./shareLinks";

/** What people paste into chats and mails to invite others. Without a link of the meeting it leads to the app. */
export function invitationText(meeting: MeetingSummaryInfo, meetingUrl = meeting.meetingUrl): string {
  const { meetingId, title, joinPasswd, originateName, liveUrl } = meeting;
  const { joinMeetingDesc, desc } = UConfigModel.uConfigStore.uConfig.inviteMeeting ?? {};
  const time = timeOf(meeting);
  const lines = [
    joinMeetingDesc || getLocale("Join_meeting_desc"),
    meetingUrl || downloadLink(),
    `${getLocale("Meeting_topic")}：${title}`,
    ...(time ? [`${getLocale("Meeting_time")}：${time}`] : []),
    `${getLocale("Meeting_number")}：${meetingId} ${getLocale("Search_on_kestova")}`,
    `${getLocale("Meeting_owner")}:  ${originateName} ${joinPasswd && `\n${getLocale("Meeting_pwd")}：${joinPasswd}`} `,
    ...(liveUrl ? [`${getLocale("Share_Live_Link")}：${liveUrl}`] : []),
    "",
    desc?.replaceAll("##AAAAA##", meetingId) || getLocale("Feature_on_kestova"),
  ];
  return lines.join("\n");
}

/** In the device's zone. Empty for a time that cannot be read. */
function timeOf({ beginTime, duration }: MeetingSummaryInfo): string {
  try {
    const start = TimeUtil.otherZoneToLocalZone(beginTime, serverZone);
    return TimeUtil.formatDurationTime(start, duration, { divider: getLocale("Date_to"), pattern: "yyyy.MM.dd HH:mm" });
  } catch {
    return "";
  }
}
