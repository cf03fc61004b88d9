import type { MeetingSummaryInfo } from "../../protocol/generated/global_pb";

/** Whether the meeting has members in it. Then it can't be changed. */
export function isInProgress({ status }: Pick<MeetingSummaryInfo, "status">): boolean {
  return status === 1;
}
