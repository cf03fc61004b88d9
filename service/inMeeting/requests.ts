import { MeetingService } from "../../protocol/catalogue";
import { VmtgMtgmgrApplyMeetingMemberFAuthoritySchema } from "../../protocol/generated/broadcast_pb";
import { forHost, forMembers, memberOf } from "../calls/define";
import { Refusal } from "../ground/results";
import { answerRequest, pushRights } from "../rooms/rights";
import { grant, rightOf } from "./rights";

const ask = forMembers(
  MeetingService.vmtgMtgmgrApplyMemberFAuthority,
  ({ applyAction, applyType }, { room, member, uid }) => {
    const right = rightOf(applyType);
    if (applyAction > 1) throw new Refusal(3600001);
    const asks = applyAction === 0;
    if (asks && member.rights & right) {
      pushRights(room, member);
    } else if (asks && !room.host) {
      // Nobody could answer.
      grant(room, member, right);
      answerRequest(room, member, right, true);
    } else {
      member.requests = asks ? member.requests | right : member.requests & ~right;
      const request = { meetingid: room.number, member: uid, applyAction, applyType };
      room.push(VmtgMtgmgrApplyMeetingMemberFAuthoritySchema, request);
    }
    return { member: uid };
  },
);

const answer = forHost(
  MeetingService.vmtgMtgmgrHostHandlerFAuthority,
  ({ applyMember, handlerAction, handlerType }, { room, uid }) => {
    const member = memberOf(room, applyMember);
    const right = rightOf(handlerType);
    if (handlerAction > 1) throw new Refusal(3600001);
    const agrees = handlerAction === 1;
    if (agrees) grant(room, member, right);
    answerRequest(room, member, right, agrees, uid);
    return { member: member.uid };
  },
);

const list = forMembers(MeetingService.vmtgMtgmgrQueryApplyMemberList, (_, { room }) => ({
  infos: [...room.members.values()]
    .filter(({ requests }) => requests !== 0)
    .map(({ uid, requests }) => ({ member: uid, sysNoteFlag: requests })),
}));

/** Members who ask to speak or to show video, and the host's answers. The bits of requests are those of the rights. */
export const requests = [ask, answer, list];
