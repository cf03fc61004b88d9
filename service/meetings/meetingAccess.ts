import { tryLater } from "../../protocol/tryLater";
import type { SignedIn } from "../calls/define";
import type { Caller } from "../calls/Service";
import { Refusal } from "../ground/results";
import type { Identity } from "../rooms/Connection";
import { entranceFor } from "../rooms/presence/entrance";
import { hasOpenStay } from "../store/attendance";
import { isInvited } from "../store/invitations";
import { findMeeting, type Meeting } from "../store/meetings";
import type { Store } from "../store/Store";

function isInside({ service, connection }: SignedIn, number: string): boolean {
  return service.rooms.seatOf(connection)?.room.number === number;
}

/**
 * Counts wrong meeting numbers, so that nobody can find strangers' meetings by guessing. After too many wrong numbers
 * from one address, its users can only look up their own meetings.
 */
function countNumber({ service, connection }: Caller, number: string, exists: boolean): void {
  const { store, wrongTries } = service;
  const { address, identity } = connection;
  const mayLearn = wrongTries.numbers.hasLeft(address) || (identity && hasToDoWith(store, number, identity.uid));
  if (!mayLearn) throw new Refusal(tryLater);
  if (!exists) wrongTries.numbers.count(address);
}

function hasToDoWith(store: Store, number: string, uid: string): boolean {
  const isOrganiser = findMeeting(store, number)?.organiser === uid;
  return isOrganiser || isInvited(store, number, uid) || hasOpenStay(store, number, uid);
}

/** The meeting with the number that a caller gives. */
export function givenMeeting(caller: Caller, number: string): Meeting {
  const meeting = findMeeting(caller.service.store, number);
  countNumber(caller, number, meeting !== undefined);
  if (!meeting) throw new Refusal(3630010);
  return meeting;
}

/** Whether a caller may join the meeting with the number that he gives. */
export function entranceTo(caller: Caller, identity: Identity, number: string) {
  const entrance = entranceFor(caller.service.rooms, caller.service, identity, number);
  countNumber(caller, number, !("refused" in entrance && entrance.refused === 3630010));
  return entrance;
}

/** The meeting, for its organiser only. */
export function organisedMeeting(caller: SignedIn, number: string): Meeting {
  const meeting = givenMeeting(caller, number);
  if (meeting.organiser !== caller.uid) throw new Refusal(3630002);
  return meeting;
}

/** The meeting, for its organiser and invitees. */
export function invitedMeeting(caller: SignedIn, number: string): Meeting {
  const { service, uid } = caller;
  const meeting = givenMeeting(caller, number);
  if (meeting.organiser !== uid && !isInvited(service.store, number, uid)) throw new Refusal(3630002);
  return meeting;
}

/** The meeting, for its organiser, invitees and present members. */
export function knownMeeting(caller: SignedIn, number: string): Meeting {
  const inside = isInside(caller, number) ? findMeeting(caller.service.store, number) : undefined;
  if (inside) return inside;
  if (caller.identity.guest) throw new Refusal(3630002);
  return invitedMeeting(caller, number);
}
