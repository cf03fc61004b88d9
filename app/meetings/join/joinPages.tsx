import type { Doors } from "../../core/navigation/doors";
import type { Page } from "../../core/navigation/PageStack";
import { refusedInvitation } from "./joinMeeting";
import { KVAnonymousJoinWidget } from "./KVAnonymousJoinWidget";
import { KVAnonymousJoinWidgetState } from "./KVAnonymousJoinWidgetState";
import { KVMeetingJoinWidget } from "./KVMeetingJoinWidget";
import { KVMeetingJoinWidgetState } from "./KVMeetingJoinWidgetState";

/** The open join pages, one for signed-in users and one for guests. */
let userPage: KVMeetingJoinWidgetState | undefined;
let guestPage: KVAnonymousJoinWidgetState | undefined;

/** Opens the join page. If it is open already, fills the number into its field. */
export function openJoinPage(facts: Doors["joinMeeting"]): Page | undefined {
  const { meetingId, password, showMeetingIdInput } = facts;
  if (userPage && showMeetingIdInput && meetingId) {
    userPage.setMeetingId(meetingId, password);
    return undefined;
  }
  const state = new KVMeetingJoinWidgetState(withRefused(facts));
  if (showMeetingIdInput) userPage = state;
  return {
    draw: () => <KVMeetingJoinWidget state={state} />,
    dispose() {
      if (userPage === state) userPage = undefined;
      state.dispose();
    },
  };
}

/** The same for guests. */
export function openAnonymousJoinPage(facts: Doors["anonymousJoin"]): Page | undefined {
  const { meetingId, password } = facts;
  if (guestPage) {
    if (meetingId) guestPage.setMeetingId(meetingId, password);
    return undefined;
  }
  const state = new KVAnonymousJoinWidgetState(withRefused(facts));
  guestPage = state;
  return {
    draw: () => <KVAnonymousJoinWidget state={state} />,
    dispose() {
      guestPage = undefined;
      state.dispose();
    },
  };
}

/** Without a number, the page starts with the invitation that a meeting has refused, so the user can try again. */
function withRefused<Facts extends Doors["anonymousJoin"]>(facts: Facts): Facts {
  return facts.meetingId ? facts : { ...facts, ...refusedInvitation.current };
}
