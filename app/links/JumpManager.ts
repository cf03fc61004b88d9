import { reaction } from "mobx";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import type { Doors } from "../core/navigation/doors";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import { TabBarManager } from "../core/navigation/TabBarManager";
import { NetUtil } from "../core/phone/NetUtil";
import { reportShareId } from "../core/reports/comeback";
import { getLocale } from "../core/texts/KVLocale";
import { readInvitation } from "../meetings/join/readInvitation";
import { within } from "../platform/within";
import { keptLink } from "../session/keptLink";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserModel } from "../session/UserModel";
import { MeetingRoomCmd } from "./MeetingRoomCmd";

const tag = "JumpManager";

/** The link that is being followed now. The start and a tap may both request the same one. */
let underway: Doors["joinByLink"] | undefined;

export const JumpManager = {
  get isUnderway(): boolean {
    return underway !== undefined;
  },

  /** Follows a link, with a spinner, until the meeting's room opens or a message says why not. */
  async go(facts: Doors["joinByLink"]): Promise<void> {
    // A tap to join as a guest replaces the start's own attempt, which could only find that the user is not signed in.
    const isGuestAtLast = facts.isAnonymousJoin && !underway?.isAnonymousJoin;
    if (facts.link === underway?.link && !isGuestAtLast) return;
    underway = facts;
    stopWaiting();
    const takesTouches = facts.isAnonymousJoin || UserModel.userModelStore.isLogined || !SDKInitialize.didInit;
    // Hides the earlier message that the user is not signed in.
    if (facts.isAnonymousJoin) KVToast.loadingDismiss();
    const reason = await KVToast.whileWaiting(follow(facts), { takesTouches }).catch((error) => {
      KVLogger.logError(`exception : ${error}`, tag);
      return getLocale("Sign_bad_network");
    });
    if (underway !== facts) return;
    underway = undefined;
    if (!reason) return;
    // At the bottom, below the buttons of the entry page.
    KVToast.show(reason, { duration: 3, gravity: 0 });
    const mayJoin = facts.isAnonymousJoin || UserModel.userModelStore.isLogined;
    // If the link is still stored, no meeting has answered.
    if (mayJoin && keptLink.meetingUrl === facts.link) goWithNetwork(facts);
  },
};

let stopWaiting = (): void => {};

/** Follows the link again once the network is back, unless the user has opened another page meanwhile. */
function goWithNetwork(facts: Doors["joinByLink"]): void {
  const stops = [
    NetUtil.listenNetworkStatus(() => {
      // A sign-out deletes the link.
      if (keptLink.meetingUrl === facts.link) void JumpManager.go(facts);
    }),
    reaction(
      () => [GlobalStatic.context.top, TabBarManager.selectIndex],
      () => stopWaiting(),
    ),
  ];
  stopWaiting = () => {
    for (const stop of stops) stop();
  };
}

/** In milliseconds: how long a link waits for the app's start and the meeting's answer. */
const patience = 15_000;

/**
 * Returns the reason if the user cannot join. Rejects if no meeting answers in time. The link stays stored until then, so
 * that he can try again, and while his room opens, so that a reload leads him there.
 */
async function follow(facts: Doors["joinByLink"]): Promise<string | undefined> {
  const waiting = new AbortController();
  let hasAnswered = false;
  const joining = join(facts, waiting.signal, () => {
    hasAnswered = true;
  }).finally(() => {
    if (hasAnswered && !meetingRoomManager.inMeeting) keptLink.meetingUrl = "";
  });
  try {
    return await within(patience, joining);
  } catch (error) {
    // The meeting has answered, so the user is already on his way in.
    if (hasAnswered) return joining;
    waiting.abort();
    throw error;
  }
}

async function join(
  { link, isAnonymousJoin }: Doors["joinByLink"],
  signal: AbortSignal,
  onAnswered: () => void,
): Promise<string | undefined> {
  if (!NetUtil.hasNetwork()) return getLocale("Sign_bad_network");
  await SDKInitialize.settled();
  // Store it again, because a failed automatic sign-in deletes it.
  keptLink.keep(link, isAnonymousJoin);
  const { meetingId, shareId, ...invitation } = readInvitation(link);
  if (shareId) reportShareId(shareId);
  if (meetingId) {
    return MeetingRoomCmd.execute({ ...invitation, meetingId }, { isGuest: isAnonymousJoin, signal, onAnswered });
  }
  KVLogger.logInfo("The link names no meeting", tag);
  keptLink.meetingUrl = "";
  return undefined;
}
