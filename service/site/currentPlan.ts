import type { Service } from "../calls/Service";
import { shownBegin } from "../meetings/meetingLists";
import { clockAt, momentOf } from "../store/clock";
import { findMeeting, MeetingStatus } from "../store/meetings";

export interface CurrentPlan {
  starttime: string;
  duration: string;
  cancelled: string;
}

/** When a meeting takes place next. Its invitation was written earlier, and may name another time or none. */
export function currentPlan(service: Service, number: string, address: string): CurrentPlan | undefined {
  const { store, wrongTries } = service;
  if (!number || !wrongTries.numbers.hasLeft(address)) return undefined;
  const meeting = findMeeting(store, number);
  if (!meeting) {
    wrongTries.numbers.count(address);
    return undefined;
  }
  return {
    starttime: `${momentOf(shownBegin(service, meeting, clockAt(Date.now())))}`,
    duration: `${meeting.duration}`,
    cancelled: `${meeting.status === MeetingStatus.cancelled}`,
  };
}
