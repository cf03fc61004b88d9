import type { SignedIn } from "../calls/define";
import { Refusal } from "../ground/results";
import { isInvited } from "../store/invitations";
import { findMeeting, type Meeting } from "../store/meetings";

function isInside({ service, connection }: SignedIn, number: string): boolean {
  return service.rooms.seatOf(connection)?.room.number === number;
}

/** The meeting, for its organiser only. */
export function organisedMeeting({ service, uid }: SignedIn, number: string): Meeting {
  const meeting = findMeeting(service.store, number);
  if (!meeting) throw new Refusal(3630010);
  if (meeting.organiser !== uid) throw new Refusal(3630002);
  return meeting;
}

/** The meeting, for its organiser and whom he invited. */
export function invitedMeeting({ service, uid }: SignedIn, number: string): Meeting {
  const meeting = findMeeting(service.store, number);
  if (!meeting) throw new Refusal(3630010);
  if (meeting.organiser !== uid && !isInvited(service.store, number, uid)) throw new Refusal(3630002);
  return meeting;
}

/** The same, and for whoever is inside. */
export function knownMeeting(caller: SignedIn, number: string): Meeting {
  const inside = isInside(caller, number) ? findMeeting(caller.service.store, number) : undefined;
  if (inside) return inside;
  if (caller.identity.guest) throw new Refusal(3630002);
  return invitedMeeting(caller, number);
}
