import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { isInProgress } from "../isInProgress";

const streaming = 2;

/** The label of a meeting in progress or with a live stream. Repeating meetings have it only while in progress. */
export function meetingSign(
  meeting: Pick<MeetingSummaryInfo, "status" | "liveStatus" | "cycle">,
): { text: TextKey; isAnnounced?: boolean } | undefined {
  const { liveStatus, cycle } = meeting;
  const runs = isInProgress(meeting);
  if (cycle !== 0 && !runs) return undefined;
  if (liveStatus === streaming) return { text: "Index_Living" };
  if (runs) return { text: "Sign_in_meeting" };
  return liveStatus === 0 ? undefined : { text: "Index_Live", isAnnounced: true };
}
