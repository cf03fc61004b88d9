import type { ValueMap } from "../../protocol/values";
import { idOf } from "../calls/Method";
import type { Caller } from "../calls/Service";
import { Refusal } from "../ground/results";
import { givenMeeting } from "../meetings/meetingAccess";
import { removalText } from "../rooms/presence/removalText";
import type { Member } from "../rooms/Room";
import { streamsBeside } from "../rooms/streams";
import { subscribe } from "../rooms/subscription";
import { isKeptOut } from "../store/meetings";
import { chatMethod } from "./answers";
import { ChatRefusal, joinRoom } from "./joinRoom";

/**
 * Gives a page its seat back after a lost connection. The events that it missed follow the answer. The answer itself
 * has the present state of the others' media streams, or null if the page's own streams have ended.
 */
export function resume(args: ValueMap, caller: Caller): ValueMap {
  const answer = comeBack(args, caller);
  const seat = answer.success ? caller.service.rooms.seatOf(caller.connection) : undefined;
  return { ...answer, media: seat && seat.member.streams.size > 0 ? streamsBeside(seat) : null };
}

const comeBack = chatMethod(({ chatRoomId, extra, groups, epoch, after }, caller) => {
  const { service, connection } = caller;
  const { rooms } = service;
  if (!connection.identity) throw new Refusal(3640002);
  const { uid, guest, device } = connection.identity;
  const room = rooms.find(idOf(chatRoomId));
  const member = room?.members.get(uid);
  const since = member?.hears.chat ?? room?.missing.get(uid);
  // Counts wrong numbers, so that strangers cannot find running meetings by guessing.
  if (since === undefined) givenMeeting(caller, idOf(chatRoomId));
  if (!room) throw new Refusal(3630012);
  if (since === undefined) {
    const wasRemoved = isKeptOut(service.store, room.number, uid, guest ? device : "");
    // Others were cut off before the service restarted. The app asks them to join again.
    throw wasRemoved ? new ChatRefusal(3630017, removalText(room, uid, connection.language)) : new Refusal(3630003);
  }
  // The numbers of events start again at 1 when the service restarts.
  const heard = Math.max(since, epoch === service.epoch ? Number(idOf(after)) : 0);
  // If the page has missed too much, it gets no events, only the present state, which it asks for itself.
  const canCatchUp = room.events.reaches(heard);
  const last = canCatchUp ? heard : room.events.last;
  const isTaken = member?.connection?.isOpen && member.connection.page !== connection.page;
  // A connection has one seat at most, and only a new connection can resume.
  if (isTaken || rooms.seatOf(connection)) throw new Refusal(3630002);
  // The page no longer reads its former connection. A script could leave hundreds behind, each with all these events.
  member?.connection?.end();
  if (member) rooms.give({ room, member }, connection);
  else joinRoom(caller, room.number, extra);

  const back = room.members.get(uid) as Member;
  back.hears.chat = last;
  subscribe({ room, member: back }, groups, last);
  for (const event of room.events.missed(uid, back.hears, last)) connection.send(event);
  return undefined;
});
