import type { DescMessage, MessageInitShape, MessageShape } from "@bufbuild/protobuf";
import { MeetingService, type ServerFunction, UserGroup } from "../../protocol/catalogue";
import { maskedText } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { send, toNothing, toRefusal } from "./send";

/** The log prefixes of a request and its answer. Without a prefix, a message is not logged. */
type Lines = { req?: string; resp?: string };

function say(words: string | undefined, message: unknown): void {
  if (words !== undefined) KVLogger.logInfo(`${words}${maskedText(message)} `, "RoomRequestModel");
}

/** Returns the answer with any result code, or undefined if none came. */
async function ask<Request extends DescMessage, Response extends DescMessage>(
  called: ServerFunction<Request, Response>,
  fields: MessageInitShape<Request>,
  { req, resp }: Lines = {},
): Promise<MessageShape<Response> | undefined> {
  say(req, fields);
  const answer = await send(called, fields).catch(toNothing);
  if (answer) say(resp, answer);
  return answer;
}

/** Defines a request about one meeting. `fieldsOf` turns the caller's arguments into the message's fields. */
function inMeeting<Request extends DescMessage, Response extends DescMessage, Wish = unknown>(
  called: ServerFunction<Request, Response>,
  fieldsOf: (wish: Wish) => MessageInitShape<Request> = () => ({}) as MessageInitShape<Request>,
  lines?: Lines,
) {
  return (wish: Wish & { meetingId: string }): Promise<MessageShape<Response> | undefined> =>
    ask(called, { meetingid: wish.meetingId, ...fieldsOf(wish) } as MessageInitShape<Request>, lines);
}

/** In most flags of these messages, 0 means yes. In device fields, 0 is the microphone and 1 the camera. */
const yesIs0 = (yes: boolean) => (yes ? 0 : 1);
const audio = 0;
const video = 1;

const hostInvites = (inviteType: number) =>
  inMeeting(
    MeetingService.vmtgMtgmgrInviteMeetingMemberMedia,
    ({ member }: { member: string }) => ({ member, inviteType }),
    { req: "inviteMeetingMemberMedia req:", resp: "InviteMeetingMemberMediaRes resp:" },
  );

const memberRefuses = (inviteType: number) =>
  inMeeting(MeetingService.vmtgMtgmgrOperateMediaInvite, () => ({ inviteType, operateType: 0 }), {
    req: "OperateMediaInviteReq req:",
    resp: "OperateMediaInviteRes resp:",
  });

/** The requests of users who join a meeting or are in it. */
export const RoomRequestModel = {
  /** The user's own member record, and whether the meeting needs a password. With `needRes`, it always answers. */
  async reqMeetingMemberInfo({ meetingId, needRes = false }: { meetingId: string; needRes?: boolean }) {
    const called = MeetingService.vmtgMtgmgrQueryMeetingMemberInfo;
    const answer = await send(called, { meetingid: meetingId }).catch(needRes ? toRefusal(called) : toNothing);
    if (answer) say("vmtgMtgmgrQueryMeetingMemberInfo: ", answer);
    return answer;
  },
  queryMeetingInfo: inMeeting(MeetingService.vmtgMtgmgrQueryMeeting),
  queryMemberListInfo: inMeeting(
    MeetingService.vmtgMtgmgrQueryMeetingOnlineMemberList,
    ({ list = [], needSyn = false }: { list?: readonly string[]; needSyn?: boolean }) => ({
      rows: 1000,
      pageIndex: 0,
      onlineStatusSync: needSyn,
      memberlist: [...list],
    }),
  ),

  endMeeting: inMeeting(MeetingService.vmtgMtgmgrMeetingEnd),
  lockMeeting: inMeeting(MeetingService.vmtgMtgmgrMeetingLock, ({ isLock }: { isLock: boolean }) => ({
    opertype: yesIs0(isLock),
  })),
  updateMeetingHost: inMeeting(MeetingService.vmtgMtgmgrUpdateMeetingHost, ({ memberId }: { memberId: string }) => ({
    member: memberId,
  })),
  meetingKickoff: inMeeting(MeetingService.vmtgMtgmgrMeetingKickoff, ({ member }: { member: string }) => ({ member })),

  /** `memberFAuthority` holds bits of `MemberStatusFlag`. */
  updateAllMediaAuth: inMeeting(
    MeetingService.vmtgMtgmgrUpdateAllMemberMedia,
    ({ memberFAuthority }: { memberFAuthority: number }) => ({ MemberFAuthority: memberFAuthority }),
  ),
  updateMeetingMemberMedia: inMeeting(
    MeetingService.vmtgMtgmgrUpdateMeetingMemberMedia,
    ({ memberId, memberFAuthority }: { memberId: string; memberFAuthority: number }) => ({
      member: memberId,
      MemberFAuthority: memberFAuthority,
    }),
  ),
  updateMeetingMemberShareAuthority: inMeeting(
    MeetingService.vmtgMtgmgrUpdateMeetingMemberShared,
    ({ memberId, memberFAuthority }: { memberId: string; memberFAuthority: number }) => ({
      member: memberId,
      MemberFAuthority: memberFAuthority,
    }),
    { req: "updateMeetingMemberShareAuthority req:", resp: "updateMeetingMemberShareAuthority resp:" },
  ),

  /** The host asks a member to turn on his microphone or camera. */
  inviteMeetingMemberMediaAudio: hostInvites(audio),
  inviteMeetingMemberMediaVideo: hostInvites(video),
  /** The member declines that. */
  operateMediaInviteAudio: memberRefuses(audio),
  operateMediaInviteVideo: memberRefuses(video),

  /** A member asks to use his microphone or camera, or withdraws that. */
  vmtgMtgmgrApplyMemberFAuthority: inMeeting(
    MeetingService.vmtgMtgmgrApplyMemberFAuthority,
    ({ isApplyAction, isApplyAudioType }: { isApplyAction: boolean; isApplyAudioType: boolean }) => ({
      applyAction: yesIs0(isApplyAction),
      applyType: isApplyAudioType ? audio : video,
    }),
    { resp: "vmtgMtgmgrApplyMemberFAuthority resp:" },
  ),
  /** The host's answer to that. Here 1 means yes. */
  vmtgMtgmgrHostHandlerFAuthority: inMeeting(
    MeetingService.vmtgMtgmgrHostHandlerFAuthority,
    ({
      applyMember,
      isAgree,
      isApplyAudioType,
    }: {
      applyMember: string;
      isAgree: boolean;
      isApplyAudioType: boolean;
    }) => ({
      applyMember,
      handlerAction: isAgree ? 1 : 0,
      handlerType: isApplyAudioType ? audio : video,
    }),
    { resp: "vmtgMtgmgrHostHandlerFAuthority resp:" },
  ),
  vmtgMtgmgrQueryApplyMemberList: inMeeting(MeetingService.vmtgMtgmgrQueryApplyMemberList, undefined, {
    resp: "vmtgMtgmgrQueryApplyMemberList resp:",
  }),

  /** `shareType` is a bit of `MemberStatusFlag`. */
  updateMeetingShareStatus: inMeeting(
    MeetingService.vmtgMtgmgrUpdateMeetingShareStatus,
    ({ isStart, shareType }: { isStart: boolean; shareType: number }) => ({
      operType: yesIs0(isStart),
      MemberFStatus: shareType,
    }),
    { req: "updateMeetingShareStatus req:", resp: "updateMeetingShareStatus resp:" },
  ),

  /** The order in which the host wants the members' videos. */
  updateVideoLayout: inMeeting(
    MeetingService.vmtgMtgmgrCreateLayout,
    ({ list }: { list: readonly string[] }) => ({ memberlist: [...list] }),
    { req: "updateVideoLayout req:", resp: "VmtgMtgmgrCreateLayoutRes resp:" },
  ),
  queryVideoLayout: inMeeting(MeetingService.vmtgMtgmgrQueryLayout, undefined, {
    resp: "VmtgMtgmgrQueryLayoutRes resp:",
  }),

  /** Checks a name or a chat text. Result code 0 means that it is allowed. */
  checkIsSensitiveWord: (word: string) =>
    ask(UserGroup.vmtgGrpmgrCheckSensitiveWord, { word }, { resp: "checkIsSensitiveWord resp:" }),
};
