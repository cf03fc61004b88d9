import { useMemo, useSyncExternalStore } from "react";
import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { KVLocale } from "../../core/texts/KVLocale";
import { deviceZone } from "../../platform/device/deviceZone";
import { onLifeCycle } from "../../platform/lifeCycle";
import { MeetingIndexExtension, type MeetingListItem, type TimedMeeting } from "./MeetingIndexExtension";

/** The rows of a list, cached until the answer, the language or the time zone changes. */
export function useMeetingItems(
  meetings: readonly MeetingSummaryInfo[],
  arrange: (meetings: readonly TimedMeeting[]) => MeetingListItem[],
): readonly MeetingListItem[] {
  const zone = useSyncExternalStore(onComeback, deviceZone);
  const { languageCode } = KVLocale.of();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the times are the device's
  const timed = useMemo(() => MeetingIndexExtension.timedMeetings(meetings), [meetings, zone]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: headings are in the user's language
  return useMemo(() => arrange(timed), [timed, arrange, languageCode]);
}

/** The time zone may change while the app is hidden. */
function onComeback(heard: () => void): () => void {
  return onLifeCycle((state) => state === "resumed" && heard());
}
