import { maskedLink } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { TabList } from "../platform/storage/TabList";
import { TabText } from "../platform/storage/TabText";

const kept = new TabText("meetingUrl");
/** The same link, if the user follows it as a guest. */
const guestsLink = new TabText("guestsLink");

/** The uid and the token of the guest in this tab. After a reload, he is the same member. */
export const keptGuest = new TabText("guest");

/** The chat of the open room: the service does not store it. Deleted with the link, as nothing else leads back to it. */
export const keptChat = new TabList("chat");

/** The link that opened the app, until its meeting refuses the user. In a meeting, the link of the open room. */
export const keptLink = {
  /** Empty if there is none. */
  get meetingUrl(): string {
    return kept.text;
  },

  set meetingUrl(link: string) {
    kept.text = link;
    if (link) return;
    guestsLink.text = "";
    keptChat.clear();
  },

  /** The user follows the link as a guest, and goes on as one after a reload. */
  get isOfGuest(): boolean {
    return kept.text !== "" && kept.text === guestsLink.text;
  },

  keep(link: string, isGuest: boolean): void {
    keptLink.meetingUrl = link;
    guestsLink.text = isGuest ? link : "";
  },

  /** Called after a sign-in. */
  doJumpRoomIfHasMeetingUrl(): void {
    if (kept.text) followLink(kept.text);
  },
};

/** Joins the meeting of a link. */
export function followLink(link: string, isAnonymousJoin = false): void {
  kept.text = link;
  KVLogger.logInfo(`MeetingUrl ${maskedLink(link)}`, "LoginUtil");
  void openDoor("joinByLink", { link, isAnonymousJoin });
}
