import { MeetingService } from "../../protocol/catalogue";
import type { MeetingInviteRes } from "../../protocol/generated/meeting_pb";
import type { MemberInfo } from "../../protocol/generated/usergroup_pb";
import { maskedText } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { send, toRefusal } from "./send";

/** Keeps a request below the limit of 1 MB. */
const mostAtOnce = 500;

/**
 * Invites colleagues to a meeting that is already scheduled. Stops at the first failure. Never rejects: result code 0
 * means that all of them are invited.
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
