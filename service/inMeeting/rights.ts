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
import { audio, giveWord, hasRoomFor, pushShareWord, pushWord, video } from "../rooms/rights";
import { endShareOf } from "../rooms/share";

/** The right for a device, which messages number: 0 microphone, 1 camera. */
export function rightOf(type: number): number {
  if (type > 1) throw new Refusal(3600001);
  return type === 0 ? audio : video;
}

/** Gives a right, unless too many members have it already. */
export function grant(room: Room, member: Member, right: number): void {
  if (member.word & right) return;
  if (!hasRoomFor(room, right)) throw new Refusal(right === audio ? 3640014 : 3640013);
  giveWord(room, member, member.word | right);
}

const allowAll = forHost(MeetingService.vmtgMtgmgrUpdateAllMemberMedia, ({ MemberFAuthority: word }, { room }) => {
  if (word > 3) throw new Refusal(3600001);
  const forbidden = room.meeting.word & ~word;
  const allowed = word & ~room.meeting.word;
  room.save({ word });
  const others = [...room.members.values()].filter((member) => member !== room.host);
  for (const member of others) giveWord(room, member, member.word & ~forbidden);
  const gained = others.sort((a, b) => a.joined - b.joined).filter((member) => giveBack(room, member, allowed));

  room.push(VmtgMtgmgrUpdateAllMemberMediaSchema, { meetingid: room.number, memberFAuthority: word });
  // Clients restore no rights by themselves. They sort all lists at each `pushWord`, so only the last push is one.
  const last = gained.pop();
  for (const member of gained) pushShareWord(room, member);
  if (last) pushWord(room, last);
  return {};
});

/** Gives a member those of the rights that are free. Returns whether there were any. */
function giveBack(room: Room, member: Member, rights: number): boolean {
  const missing = [audio, video].filter((right) => rights & ~member.word & right && hasRoomFor(room, right));
  giveWord(
    room,
    member,
    missing.reduce((word, right) => word | right, member.word),
  );
  return missing.length > 0;
}

const take = forHost(
  MeetingService.vmtgMtgmgrUpdateMeetingMemberMedia,
  ({ member: uid, MemberFAuthority: wanted }, { room }) => {
    const member = memberOf(room, uid);
    const taken = member.word & ~wanted & (audio | video);
    giveWord(room, member, member.word & ~taken);
    const { MEMBER_AUDIO_FORBIDDEN, MEMBER_VIDEO_FORBIDDEN, EMPTY_ACTION } = ActionType;
    pushWord(room, member, taken & audio ? MEMBER_AUDIO_FORBIDDEN : taken ? MEMBER_VIDEO_FORBIDDEN : EMPTY_ACTION);
    return {};
  },
);

/** Grants the right at once: without it, the alert that asks the member would close again. */
const invite = forHost(MeetingService.vmtgMtgmgrInviteMeetingMemberMedia, ({ member: uid, inviteType }, { room }) => {
  const member = memberOf(room, uid);
  const right = rightOf(inviteType);
  grant(room, member, right);
  pushWord(room, member, right === audio ? ActionType.Meeting_HostInviteAudio : ActionType.Meeting_HostInviteVideo);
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
    giveWord(room, member, (member.word & ~shareRights) | (wanted & shareRights));
    pushShareWord(room, member);
    // Usually the member's app stops by itself.
    service.timers.after(service.settings.times.shareWithoutRight, () => {
      if (room.share && !(member.word & room.share.kind)) endShareOf(room, member.uid);
    });
    return {};
  },
);

/** How the host gives and takes members' rights. */
export const rights = [allowAll, take, invite, answerInvitation, allowSharing];
