import { maskedLink } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { TabList } from "../platform/storage/TabList";
import { TabText } from "../platform/storage/TabText";

const kept = new TabText("meetingUrl");
/** The link of the last room in which the user was a guest. */
const guestsRoom = new TabText("guestsRoom");

/** The chat of the open room: the service does not store it. Deleted with the link, as nothing else leads back to it. */
export const keptChat = new TabList("chat");

/** The link that opened the app, until its meeting has answered. After that, the link of the open room. */
export const keptLink = {
  /** Empty if there is none. */
  get meetingUrl(): string {
    return kept.text;
  },

  set meetingUrl(link: string) {
    kept.text = link;
    if (!link) keptChat.clear();
  },

  /** A reload has interrupted a guest's meeting. He returns to it as a guest. */
  get isOfGuest(): boolean {
    return kept.text !== "" && kept.text === guestsRoom.text;
  },

  /** Keeps the link of the open room. */
  keepRoom(link: string, isGuest: boolean): void {
    keptLink.meetingUrl = link;
    guestsRoom.text = isGuest ? link : "";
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
