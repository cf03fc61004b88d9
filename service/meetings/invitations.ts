import { MeetingService } from "../../protocol/catalogue";
import { type Answered, forAccounts, forSignedIn } from "../calls/define";
import { memberInfo } from "../people/addressBook";
import { findAccount } from "../store/accounts";
import { membersOf } from "../store/companies";
import { invite, inviteesOf } from "../store/invitations";
import { invitedMeeting, knownMeeting } from "./meetingAccess";
import { pageOf } from "./meetingLists";
import { refreshLists } from "./refreshLists";

const inviting = forSignedIn(MeetingService.vmtgMtgmgrMeetingInvite, (request, caller) => {
  const { store } = caller.service;
  const { number, organiser } = knownMeeting(caller, request.meetingid);
  const chosen = new Set(request.memberInfos?.memberInfo.map(({ memberId }) => memberId));
  // The names come from the caller's own address book, whatever the request says.
  const book = membersOf(store, findAccount(store, caller.uid)?.comId ?? "0");
  // Invitees need no password: whoever invited himself once could always come back.
  const colleagues = book.filter(({ uid }) => uid !== caller.uid || uid === organiser);
  const added = store.together(() =>
    invite(
      store,
      number,
      colleagues.filter(({ memberId }) => chosen.has(memberId)),
    ),
  );
  refreshLists(caller.service, added);
  return { meetingid: number };
});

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
