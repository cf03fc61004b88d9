import { MeetingService } from "../../protocol/catalogue";
import { type Answered, forAccounts, forSignedIn, type SignedIn } from "../calls/define";
import { Refusal } from "../ground/results";
import { memberInfo } from "../people/addressBook";
import { findAccount } from "../store/accounts";
import { type CompanyMember, membersOf } from "../store/companies";
import { invite, inviteesOf, uninvitedFrom } from "../store/invitations";
import type { Meeting } from "../store/meetings";
import { invitedMeeting, knownMeeting } from "./meetingAccess";
import { pageOf } from "./meetingLists";
import { refreshLists } from "./refreshLists";

const inviting = forSignedIn(MeetingService.vmtgMtgmgrMeetingInvite, (request, caller) => {
  const { store } = caller.service;
  const meeting = knownMeeting(caller, request.meetingid);
  const chosen = new Set(request.memberInfos?.memberInfo.map(({ memberId }) => memberId));
  // The names come from the caller's own address book, whatever the request says.
  const book = membersOf(store, findAccount(store, caller.uid)?.comId ?? "0");
  const colleagues = book.filter(({ memberId }) => chosen.has(memberId));
  const invited = colleagues.filter(mayBeInvitedBy(caller, meeting));
  if (colleagues.length > 0 && invited.length === 0) throw new Refusal(3630002);
  const added = store.together(() => invite(store, meeting.number, invited));
  refreshLists(caller.service, added);
  return { meetingid: meeting.number };
});

/**
 * Invitees need no password, and see each new one. So a member cannot invite himself, nor somebody whom the host has
 * removed: otherwise he could come back for ever.
 */
function mayBeInvitedBy({ service, uid }: SignedIn, { number, organiser }: Meeting) {
  const isHost = service.rooms.find(number)?.host?.uid === uid;
  const removed = isHost ? new Set() : uninvitedFrom(service.store, number);
  return (invited: CompanyMember) => uid === organiser || (invited.uid !== uid && !removed.has(invited.uid));
}

const invitees = forAccounts(MeetingService.vmtgMtgmgrQueryMeetingExt, (request, caller) => {
  const { store } = caller.service;
  const { number } = invitedMeeting(caller, request.meetingid);
  const company = findAccount(store, caller.uid)?.comId;
  // Members may invite people of several companies, so only colleagues see phone numbers and addresses.
  const shown = inviteesOf(store, number).map((member) =>
    member.comId === company ? member : { ...member, mobile: "", email: "" },
  );
  return { memberInfos: shown.map(memberInfo) };
});

const inviteeList = forAccounts(MeetingService.vmtgMtgmgrQueryMeetingMemberList, (request, caller) => {
  const { number } = invitedMeeting(caller, request.meetingid);
  const { page, totals } = pageOf(inviteesOf(caller.service.store, number), request);
  return { ...totals, memberStatus: page.map(({ uid, name }) => ({ member: uid, name })) };
});

export const invitations: Answered[] = [inviting, invitees, inviteeList];
