import { maskedLink } from "../../protocol/maskedText";
import { KVLogger } from "../core/KVLogger";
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
      if (!link || !hasDoor("joinByLink")) return;
      KVLogger.logInfo(`MeetingUrl doJumpRoomIfHasMeetingUrl ${maskedLink(link)}`, "LoginUtil");
      openDoor("joinByLink", { link, isAnonymousJoin: false });
    }, 2000);
  },
};
