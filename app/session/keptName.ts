import { signedIn } from "../core/signedIn";
import { TabText } from "../platform/storage/TabText";

const kept = new TabText("nameInMeeting");
const ownerIn = (meetingId: string) => `${signedIn.uid} ${meetingId} `;

/** The user's name in the open meeting, for a reload of the tab. It may differ from the name of his account. */
export const keptName = {
  /** Empty if there is none. */
  in(meetingId: string): string {
    const owner = ownerIn(meetingId);
    return kept.text.startsWith(owner) ? kept.text.slice(owner.length) : "";
  },

  keep(meetingId: string, name: string): void {
    kept.text = ownerIn(meetingId) + name;
  },
};
