import { reaction } from "mobx";
import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import type { Doors } from "../core/navigation/doors";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import { TabBarManager } from "../core/navigation/TabBarManager";
import { NetUtil } from "../core/phone/NetUtil";
import { reportShareId } from "../core/reports/comeback";
import { getLocale } from "../core/texts/KVLocale";
import { readInvitation } from "../meetings/join/readInvitation";
import { keptLink } from "../session/keptLink";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";
import { MeetingRoomCmd } from "./MeetingRoomCmd";

const tag = "JumpManager";

/** What is being followed. A start and a tap may both ask for the same link. */
let underway: Doors["joinByLink"] | undefined;

export const JumpManager = {
  get isUnderway(): boolean {
    return underway !== undefined;
  },

  /** Follows a link. It ends in the meeting's room or with a message, and shows all the while that it is under way. */
  async go(facts: Doors["joinByLink"]): Promise<void> {
    // Whoever is not signed in has nothing to wait for but that word. He may tap already, and then joins as a guest.
    const isGuestAtLast = facts.isAnonymousJoin && !underway?.isAnonymousJoin;
    if (facts.link === underway?.link && !isGuestAtLast) return;
    underway = facts;
    stopWaiting();
    const takesTouches = facts.isAnonymousJoin || UserModel.userModelStore.isLogined || !SDKInitialize.didInit;
    // The entry page has said that nobody is signed in.
    if (facts.isAnonymousJoin) KVToast.loadingDismiss();
    const reason = await KVToast.whileWaiting(follow(facts), { takesTouches }).catch((error) => {
      KVLogger.logError(`exception : ${error}`, tag);
      return getLocale("Sign_bad_network");
    });
    if (underway !== facts) return;
    underway = undefined;
    if (!reason) return;
    // Below the buttons of the entry page.
    KVToast.show(reason, { duration: 3, gravity: 0 });
    const mayJoin = facts.isAnonymousJoin || UserModel.userModelStore.isLogined;
    // The link is still kept when no meeting has answered.
    if (mayJoin && keptLink.meetingUrl === facts.link) goWithNetwork(facts);
  },
};

let stopWaiting = (): void => {};

/** Follows the link when the line is back, unless the user has gone elsewhere meanwhile. */
function goWithNetwork(facts: Doors["joinByLink"]): void {
  const stops = [
    NetUtil.listenNetworkStatus(() => {
      // Whoever signs out leaves the link behind.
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

/** Answers why the user does not get in. */
async function follow({ link, isAnonymousJoin }: Doors["joinByLink"]): Promise<string | undefined> {
  if (!NetUtil.hasNetwork()) return getLocale("Sign_bad_network");
  await SDKInitialize.settled();
  // Again: an automatic sign-in that has failed takes it along.
  keptLink.meetingUrl = link;
  // He is asked for his name, and then goes on.
  if (!isAnonymousJoin && UserInfo.userInfo.isNew) return undefined;
  const { meetingId, shareId, ...invitation } = readInvitation(link);
  if (shareId) reportShareId(shareId);
  if (meetingId) return MeetingRoomCmd.execute({ ...invitation, meetingId }, isAnonymousJoin);
  KVLogger.logInfo("The link names no meeting", tag);
  keptLink.meetingUrl = "";
  return undefined;
}
