import { maskedLink } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { TabText } from "../platform/storage/TabText";

const kept = new TabText("meetingUrl");

/** The link that has brought the user here, until its meeting has answered; then the one of the open room. */
export const keptLink = {
  /** Empty when there is none. */
  get meetingUrl(): string {
    return kept.text;
  },

  set meetingUrl(link: string) {
    kept.text = link;
  },

  /** Comes when somebody has signed in. */
  doJumpRoomIfHasMeetingUrl(): void {
    if (kept.text) followLink(kept.text);
  },
};

/** Joins the meeting that a link names. */
export function followLink(link: string): void {
  kept.text = link;
  KVLogger.logInfo(`MeetingUrl ${maskedLink(link)}`, "LoginUtil");
  void openDoor("joinByLink", { link, isAnonymousJoin: false });
}
