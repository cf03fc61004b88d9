import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import { OneAtATime } from "../core/OneAtATime";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { getLocale } from "../core/texts/KVLocale";
import { joinedMeetings } from "../meetings/join/joinedMeetings";
import { extractMeetingId, readCopied } from "../meetings/join/readInvitation";
import { clipboard } from "../platform/clipboard";
import { pause } from "../platform/pause";
import { RoomRequestModel } from "../requests/RoomRequestModel";
import { keptLink } from "../session/keptLink";
import { UserModel } from "../session/UserModel";
import { JumpManager } from "./JumpManager";

const tag = "Clipboard";

/** If the user leaves and returns quickly, the same number must not be offered twice. */
const checking = new OneAtATime();

/** Offers to join the meeting whose invitation or number the user has copied. */
export const KVMeetingJoinUtils = {
  /** With `isBack`, when the user returns to the app, the browser may ask him for permission to read the clipboard. */
  async checkClipboard({ isBack }: { isBack: boolean }): Promise<void> {
    await checking.run(async () => {
      if (await isBusy()) return;
      const look = () => clipboard.read(isBack ? askOnce : undefined);
      const text = (await look()) || (await lookAgain(look));
      if (text) await KVMeetingJoinUtils.jump2JoinPage(text);
    });
  },

  /** Opens the join page with the meeting number from the text and, for an invitation, its password. */
  async jump2JoinPage(text: string): Promise<void> {
    const copied = readCopied(text);
    if (!copied) return;
    const { meetingId } = copied;
    const { isLogined, isAnonymous } = UserModel.userModelStore;
    const hasAccount = isLogined && !isAnonymous;
    if (hasAccount && (await RoomRequestModel.reqMeetingMemberInfo({ meetingId }))?.rescode !== 0) return;
    // Only users with an account can ask the server. A longer number is probably the phone number to log in with.
    // Phones copy such numbers with invisible marks, people write "+49 (0)151".
    if (!hasAccount && /^(tel:)?\+?\d{10,}$/.test(text.replace(/[ ()\p{Cf}]/gu, "").trim())) return;
    if (await isBusy()) return;
    KVLogger.logInfo(`Copied meeting number: ${meetingId}`, tag);
    // Otherwise it would be offered again each time. Other numbers stay: the user may want to paste them.
    await clipboard.write("  ");
    const isOpen = hasAccount
      ? await openDoor("joinMeeting", { ...copied, showMeetingIdInput: true })
      : await openDoor("anonymousJoin", copied);
    if (isOpen) KVToast.show(getLocale("Meeting_id_inputted", meetingId));
  },

  extractMeetingId,
};

/** Whether the user fills in a form, is in a meeting, or is about to join one by a link. */
async function isBusy(): Promise<boolean> {
  // The join page's back arrow leads home, and what he has filled in would be lost.
  if (GlobalStatic.context.pages.some(({ page }) => page.isForm)) return true;
  const isInvited = JumpManager.isUnderway || (keptLink.meetingUrl !== "" && !UserModel.userModelStore.isLogined);
  return isInvited || (await joinedMeetings()).length > 0;
}

/** Tries again after a moment: a page can only read the clipboard with the focus, which it gets after it is visible. */
async function lookAgain(look: () => Promise<string>): Promise<string> {
  await pause(500);
  return (await isBusy()) ? "" : look();
}

/** Lets the browser ask only once, because some forget the answer and would ask at each return. */
async function askOnce(): Promise<boolean> {
  const key = "askedForClipboard";
  if (await LocalStorage.getBool(key)) return false;
  await LocalStorage.setBool(key, true);
  return true;
}
