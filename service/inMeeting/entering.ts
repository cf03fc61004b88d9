import { MeetingService } from "../../protocol/catalogue";
import { realUid } from "../../protocol/uids";
import { forAccounts, forMembers, forSignedIn } from "../calls/define";
import { Refusal } from "../ground/results";
import { entranceTo } from "../meetings/meetingAccess";
import { checkCount } from "../meetings/meetingLimits";
import { meetingUrl } from "../meetings/meetingUrl";
import { Room } from "../rooms/Room";
import { memberStatus, statusAtEntry } from "../rooms/rights";
import { findAccount } from "../store/accounts";
import { clockAt, timeText } from "../store/clock";
import { addMeeting } from "../store/meetings";
import { templateOfAccount } from "../store/templates";

const nameOfRoom = { en_US: "'s meeting room", zh_CN: "的会议室" };

/** A meeting that starts now and is planned for an hour. */
const startNow = forAccounts(MeetingService.vmtgMtgmgrMeetingJumpstart, (_, { service, connection, uid }) => {
  const { store, rooms, settings } = service;
  checkCount(store, uid, 1);
  const template = templateOfAccount(service.store, uid, service.settings.maxMembers);
  const title = template.roomname || `${findAccount(store, uid)?.nick}${nameOfRoom[connection.language]}`;
  const begin = timeText(clockAt(Date.now()));
  const plan = { organiser: uid, title, begin, duration: 3600, timeZone: "", cycle: 0, live: 0, instant: 1 };
  const room = rooms.openFor(addMeeting(store, plan, template));
  return { ...idsOf(room), meetingUrl: meetingUrl(settings, room.meeting), memberStatus: statusAtEntry(room, uid) };
});

/** Whether a user may join, and with which role and rights. */
const mayEnter = forSignedIn(MeetingService.vmtgMtgmgrQueryMeetingMemberInfo, ({ meetingid }, caller) => {
  const { service, identity } = caller;
  const entrance = entranceTo(caller, identity, meetingid);
  if ("refused" in entrance) throw new Refusal(entrance.refused);
  const { meeting, password } = entrance;
  const room = service.rooms.find(meeting.number) ?? new Room(service, meeting);
  const member = room.members.get(identity.uid);
  const { meetingid: realMeetingid, ...ids } = idsOf(room);
  return {
    ...ids,
    realMeetingid,
    needPasswd: password ? 1 : 0,
    memberStatus: member ? memberStatus(room, member, true) : statusAtEntry(room, identity.uid),
  };
});

/** Only present members. If the answer had former members, the apps would list them again. */
const whoIsInside = forMembers(
  MeetingService.vmtgMtgmgrQueryMeetingOnlineMemberList,
  ({ memberlist }, { room, member: asker }) => {
    const asked = memberlist.length > 0 ? new Set(memberlist.map(realUid)) : room.members;
    const present = [...room.members.values()].filter(({ uid }) => asked.has(uid));
    return { memberStatus: present.map((member) => memberStatus(room, member, member === asker)) };
  },
);

function idsOf({ number }: Room) {
  return { meetingid: number, roomid: number, channelid: number };
}

/** Starting and joining meetings, and who is inside. */
export const entering = [startNow, mayEnter, whoIsInside];
