import { MeetingService } from "../../protocol/catalogue";
import { VmtgMtgmgrLayoutSchema, VmtgMtgmgrMeetingLockSchema } from "../../protocol/generated/broadcast_pb";
import { realUid } from "../../protocol/uids";
import { forHost, forMembers, forSignedIn, memberOf } from "../calls/define";
import { Refusal } from "../ground/results";
import { givenMeeting } from "../meetings/meetingAccess";
import { refreshInvitees, refreshLists } from "../meetings/refreshLists";
import { endMeeting } from "../rooms/presence/endMeeting";
import { removalText } from "../rooms/presence/removalText";
import { freeSeat, makeHost } from "../rooms/seats";
import { keepOut } from "../store/meetings";

const lock = forHost(MeetingService.vmtgMtgmgrMeetingLock, ({ opertype }, { room }) => {
  if (opertype > 1) throw new Refusal(3600001);
  room.save({ locked: opertype === 0 ? 1 : 0 });
  room.push(VmtgMtgmgrMeetingLockSchema, { meetingid: room.number, opertype });
  return {};
});

/**
 * The host's app leaves right after this call, and may send it again after a lost connection. So it also succeeds if
 * the meeting has ended, or if the host has not taken his seat back.
 */
const end = forSignedIn(MeetingService.vmtgMtgmgrMeetingEnd, ({ meetingid }, caller) => {
  const { rooms } = caller.service;
  const seat = rooms.ownSeatIn(meetingid, caller.connection);
  // Counts wrong numbers, so that strangers cannot find running meetings by guessing.
  if (!seat) givenMeeting(caller, meetingid);
  const room = rooms.find(meetingid);
  if (!room) return {};
  if (!seat || seat.member !== room.host) throw new Refusal(3630002);
  endMeeting(rooms, room);
  // Those who left earlier, or never came, have it in their open lists.
  refreshLists(caller.service, [room.meeting.organiser]);
  refreshInvitees(caller.service, room.number);
  return {};
});

const remove = forHost(MeetingService.vmtgMtgmgrMeetingKickoff, ({ member: uid }, { room, member: host, service }) => {
  const member = memberOf(room, uid);
  if (member === host) throw new Refusal(3630004);
  keepOut(service.store, room.number, member.uid, member.guest ? member.device : "");
  // Otherwise he could come back into a locked meeting as another guest who seems to have been cut off.
  for (const one of room.missing.keys()) room.newcomers.add(one);
  refreshLists(service, [uid]);
  const reason = removalText(room, member.uid, member.connection?.language);
  const members = [{ id: Number(member.uid) }];
  freeSeat(service.rooms, { room, member }, "dropped", () =>
    room.memberEvent("didKickMembers", { members, operatorUser: { id: Number(host.uid) }, type: 1, reason }),
  );
  return {};
});

const handOver = forHost(MeetingService.vmtgMtgmgrUpdateMeetingHost, ({ member }, { room }) => {
  makeHost(room, memberOf(room, member));
  return {};
});

const arrange = forHost(MeetingService.vmtgMtgmgrCreateLayout, ({ memberlist }, { room }) => {
  room.layout = [...new Set(memberlist.map(realUid))].filter((uid) => room.members.has(uid));
  room.push(VmtgMtgmgrLayoutSchema, { memberlist: room.layout });
  return {};
});

const arrangement = forMembers(MeetingService.vmtgMtgmgrQueryLayout, (_, { room }) => ({ memberlist: room.layout }));

/** What the host does with the meeting and its members. */
export const hosting = [lock, end, remove, handOver, arrange, arrangement];
