import { MeetingService } from "../../protocol/catalogue";
import {
  VmtgMtgmgrMeetingOperateMediaInviteNotifySchema,
  VmtgMtgmgrUpdateAllMemberMediaSchema,
} from "../../protocol/generated/broadcast_pb";
import { ActionType } from "../../protocol/generated/global_pb";
import { shareRights } from "../../protocol/shareRights";
import { forHost, forMembers, memberOf } from "../calls/define";
import { Refusal } from "../ground/results";
import type { Member, Room } from "../rooms/Room";
import { audio, giveRights, hasRoomFor, pushRights, pushShareRights, video } from "../rooms/rights";
import { endShareOf } from "../rooms/share";

/** The right for a device, which messages number: 0 microphone, 1 camera. */
export function rightOf(type: number): number {
  if (type > 1) throw new Refusal(3600001);
  return type === 0 ? audio : video;
}

/** Gives a right, unless too many members have it already. */
export function grant(room: Room, member: Member, right: number): void {
  if (member.rights & right) return;
  if (!hasRoomFor(room, right)) throw new Refusal(right === audio ? 3640014 : 3640013);
  giveRights(room, member, member.rights | right);
}

const allowAll = forHost(MeetingService.vmtgMtgmgrUpdateAllMemberMedia, ({ MemberFAuthority: allowed }, { room }) => {
  if (allowed > 3) throw new Refusal(3600001);
  const forbidden = room.meeting.rights & ~allowed;
  const added = allowed & ~room.meeting.rights;
  room.save({ rights: allowed });
  const others = [...room.members.values()].filter((member) => member !== room.host);
  for (const member of others) giveRights(room, member, member.rights & ~forbidden);
  const gained = others.sort((a, b) => a.joined - b.joined).filter((member) => giveBack(room, member, added));

  room.push(VmtgMtgmgrUpdateAllMemberMediaSchema, { meetingid: room.number, memberFAuthority: allowed });
  // Clients restore no rights by themselves. They sort all lists at each `pushRights`, so only the last push is one.
  const last = gained.pop();
  for (const member of gained) pushShareRights(room, member);
  if (last) pushRights(room, last);
  return {};
});

/** Gives a member those of the rights that are free. Returns whether there were any. */
function giveBack(room: Room, member: Member, rights: number): boolean {
  const missing = [audio, video].filter((right) => rights & ~member.rights & right && hasRoomFor(room, right));
  giveRights(
    room,
    member,
    missing.reduce((all, right) => all | right, member.rights),
  );
  return missing.length > 0;
}

const take = forHost(
  MeetingService.vmtgMtgmgrUpdateMeetingMemberMedia,
  ({ member: uid, MemberFAuthority: wanted }, { room }) => {
    const member = memberOf(room, uid);
    const taken = member.rights & ~wanted & (audio | video);
    giveRights(room, member, member.rights & ~taken);
    const { MEMBER_AUDIO_FORBIDDEN, MEMBER_VIDEO_FORBIDDEN, EMPTY_ACTION } = ActionType;
    pushRights(room, member, taken & audio ? MEMBER_AUDIO_FORBIDDEN : taken ? MEMBER_VIDEO_FORBIDDEN : EMPTY_ACTION);
    return {};
  },
);

/** Grants the right at once: without it, the alert that asks the member would close again. */
const invite = forHost(MeetingService.vmtgMtgmgrInviteMeetingMemberMedia, ({ member: uid, inviteType }, { room }) => {
  const member = memberOf(room, uid);
  const right = rightOf(inviteType);
  grant(room, member, right);
  pushRights(room, member, right === audio ? ActionType.Meeting_HostInviteAudio : ActionType.Meeting_HostInviteVideo);
  return {};
});

const answerInvitation = forMembers(
  MeetingService.vmtgMtgmgrOperateMediaInvite,
  ({ inviteType, operateType }, { room, uid }) => {
    rightOf(inviteType);
    const answer = { meetingid: room.number, member: uid, inviteType, operateType };
    room.push(VmtgMtgmgrMeetingOperateMediaInviteNotifySchema, answer);
    return {};
  },
);

const allowSharing = forHost(
  MeetingService.vmtgMtgmgrUpdateMeetingMemberShared,
  ({ member: uid, MemberFAuthority: wanted }, { room, service }) => {
    const member = memberOf(room, uid);
    giveRights(room, member, (member.rights & ~shareRights) | (wanted & shareRights));
    pushShareRights(room, member);
    // Usually the member's app stops by itself.
    service.timers.after(service.settings.times.shareWithoutRight, () => {
      if (room.share && !(member.rights & room.share.kind)) endShareOf(room, member.uid);
    });
    return {};
  },
);

/** How the host gives and takes members' rights. */
export const rights = [allowAll, take, invite, answerInvitation, allowSharing];
