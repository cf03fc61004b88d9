import { MeetingService } from "../../protocol/catalogue";
import type { MeetingInviteRes } from "../../protocol/generated/meeting_pb";
import type { MemberInfo } from "../../protocol/generated/usergroup_pb";
import { maskedText } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { send, toRefusal } from "./send";

/** A request takes no more than 1 MB. */
const mostAtOnce = 500;

/**
 * Invites colleagues to a meeting that is ordered already. Comes in any case, and only result code 0 is a success: then
 * all of them are invited. It stops at the first refusal.
 */
export async function inviteMembers(meetingId: string, members: readonly MemberInfo[]): Promise<MeetingInviteRes> {
  const called = MeetingService.vmtgMtgmgrMeetingInvite;
  for (let first = 0; ; first += mostAtOnce) {
    const memberInfos = { memberInfo: members.slice(first, first + mostAtOnce) };
    const answer = await send(called, { meetingid: meetingId, memberInfos }).catch(toRefusal(called));
    KVLogger.logInfo(`vmtgMtgmgrMeetingInvite: ${maskedText(answer)}`, "KVAddressBookPBModel");
    if (answer.rescode !== 0 || first + mostAtOnce >= members.length) return answer;
  }
}
