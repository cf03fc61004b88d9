import { maskedLink } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { hasDoor, openDoor } from "../core/navigation/doors";

/** A meeting link that came while nobody was signed in. */
export const keptLink = {
  /** Empty when there is none. */
  meetingUrl: "",

  /** Comes after a sign-in, and gives its pages two seconds to settle. */
  doJumpRoomIfHasMeetingUrl(): void {
    setTimeout(() => {
      const link = keptLink.meetingUrl;
      keptLink.meetingUrl = "";
      if (link) followLink(link);
    }, 2000);
  },
};

/** Joins the meeting that a link names. */
export function followLink(link: string): void {
  KVLogger.logInfo(`MeetingUrl ${maskedLink(link)}`, "LoginUtil");
  if (hasDoor("joinByLink")) void openDoor("joinByLink", { link, isAnonymousJoin: false });
}
