import type { Doors } from "../../core/navigation/doors";
import type { Page } from "../../core/navigation/PageStack";
import { KVAnonymousJoinWidget } from "./KVAnonymousJoinWidget";
import { KVAnonymousJoinWidgetState } from "./KVAnonymousJoinWidgetState";
import { KVMeetingJoinWidget } from "./KVMeetingJoinWidget";
import { KVMeetingJoinWidgetState } from "./KVMeetingJoinWidgetState";

export function openJoinPage(facts: Doors["joinMeeting"]): Page {
  const state = new KVMeetingJoinWidgetState(facts);
  return { draw: () => <KVMeetingJoinWidget state={state} />, dispose: () => state.dispose() };
}

/** The one page for guests. */
let guestPage: KVAnonymousJoinWidgetState | undefined;

/** A number that comes while the page is open goes into its field. */
export function openAnonymousJoinPage({ meetingId }: Doors["anonymousJoin"]): Page | undefined {
  if (guestPage) {
    if (meetingId) guestPage.setMeetingId(meetingId);
    return undefined;
  }
  const state = new KVAnonymousJoinWidgetState(meetingId);
  guestPage = state;
  return {
    draw: () => <KVAnonymousJoinWidget state={state} />,
    dispose() {
      guestPage = undefined;
      state.dispose();
    },
  };
}
