import type { MeetingSummaryInfo } from "../../protocol/generated/global_pb";

/** Whether somebody is in the meeting. Then it can be neither changed nor planned any more. */
export function isInProgress({ status }: Pick<MeetingSummaryInfo, "status">): boolean {
  return status === 1;
}
