import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { getLocale } from "../../core/texts/KVLocale";
import { openMeetings } from "../../platform/openMeetings";

/** The meetings that the user is in, in all tabs. */
export async function joinedMeetings(): Promise<string[]> {
  const { inMeeting, meetingId } = meetingRoomManager;
  return [...(inMeeting && meetingId ? [meetingId] : []), ...(await openMeetings())];
}

/** The text for a user who wants to join a meeting while he is in one. `undefined` if he is in none. */
export async function alreadyJoinedText(meetingId: string | undefined): Promise<string | undefined> {
  const joined = await joinedMeetings();
  if (joined.length === 0) return undefined;
  return getLocale(meetingId && joined.includes(meetingId) ? "Room_not_join_again" : "Room_exit_join");
}
