import { create } from "@bufbuild/protobuf";
import { type MeetingSummaryInfo, MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import type { QueryMeetingRes } from "../../../protocol/generated/meeting_pb";

/**
 * The open meeting in the form that invitations and the meeting lists use. `undefined` until the server has answered.
 */
export function getMeetingSummaryWithMeetingStatus(info: QueryMeetingRes | undefined): MeetingSummaryInfo | undefined {
  const status = info?.meetingStatus;
  if (!status) return undefined;
  const { beginTime, duration, title, liveUrl, ext } = status;
  return create(MeetingSummaryInfoSchema, {
    meetingId: status.meetingid,
    roomId: status.roomid,
    joinPasswd: ext.JoinPasswd ?? "",
    meetingUrl: ext.MeetingUrl ?? "",
    beginTime,
    duration,
    title,
    originateName: status.originatorName,
    liveUrl,
    liveStatus: status.liveState,
  });
}
