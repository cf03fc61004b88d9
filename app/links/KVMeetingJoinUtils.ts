import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { getLocale } from "../core/texts/KVLocale";
import { extractMeetingId, readCopied } from "../meetings/join/readInvitation";
import { clipboard } from "../platform/clipboard";
import { RoomRequestModel } from "../requests/RoomRequestModel";
import { keptLink } from "../session/keptLink";
import { UserModel } from "../session/UserModel";
import { JumpManager } from "./JumpManager";
import { joinedMeetings } from "./joinedMeetings";

const tag = "Clipboard";

/** Offers the meeting whose invitation or number the user has copied. */
export const KVMeetingJoinUtils = {
  /** When the user comes back to the app, the browser may ask him whether the app may look. */
  async checkClipboard({ isBack }: { isBack: boolean }): Promise<void> {
    if (await isBusy()) return;
    const look = () => clipboard.read(isBack ? askOnce : undefined);
    const text = (await look()) || (await lookAgain(look));
    if (text) await KVMeetingJoinUtils.jump2JoinPage(text);
  },

  /** Opens the page from which the user joins, with the number that the text names, and the password of an invitation. */
  async jump2JoinPage(text: string): Promise<void> {
    const copied = readCopied(text);
    if (!copied) return;
    const { meetingId } = copied;
    KVLogger.logInfo(`Copied meeting number: ${meetingId}`, tag);
    // Or it would be offered each time.
    await clipboard.write("  ");
    const { isLogined, isAnonymous } = UserModel.userModelStore;
    const hasAccount = isLogined && !isAnonymous;
    if (hasAccount && (await RoomRequestModel.reqMeetingMemberInfo({ meetingId }))?.rescode !== 0) return;
    if (await isBusy()) return;
    const isOpen = hasAccount
      ? await openDoor("joinMeeting", { ...copied, showMeetingIdInput: true })
      : await openDoor("anonymousJoin", copied);
    if (isOpen) KVToast.show(getLocale("Meeting_id_inputted", meetingId));
  },

  extractMeetingId,
};

/** The user is in a meeting, or a link is to lead him into one. */
async function isBusy(): Promise<boolean> {
  const isInvited = JumpManager.isUnderway || (keptLink.meetingUrl !== "" && !UserModel.userModelStore.isLogined);
  return isInvited || (await joinedMeetings()).length > 0;
}

/** A page that has just become visible gets the focus a moment later, and browsers show it nothing before. */
async function lookAgain(look: () => Promise<string>): Promise<string> {
  await new Promise((resolve) => setTimeout(resolve, 500));
  return (await isBusy()) ? "" : look();
}

/** A browser that forgets the answer would ask at each return. */
async function askOnce(): Promise<boolean> {
  const key = "askedForClipboard";
  if (await LocalStorage.getBool(key)) return false;
  await LocalStorage.setBool(key, true);
  return true;
}
