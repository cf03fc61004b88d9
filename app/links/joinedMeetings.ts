import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { openMeetings } from "../platform/openMeetings";

/** The meetings that the user is in, in all tabs. */
export async function joinedMeetings(): Promise<string[]> {
  const { inMeeting, meetingId } = meetingRoomManager;
  return [...(inMeeting && meetingId ? [meetingId] : []), ...(await openMeetings())];
}
