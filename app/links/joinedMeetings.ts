import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { openMeetings } from "../platform/openMeetings";

/** The meetings in which the user is, be it in another tab. */
export async function joinedMeetings(): Promise<string[]> {
  const { inMeeting, meetingId } = meetingRoomManager;
  return [...(inMeeting && meetingId ? [meetingId] : []), ...(await openMeetings())];
}
