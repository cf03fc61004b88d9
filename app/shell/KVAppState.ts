import { makeAutoObservable, reaction, runInAction, when } from "mobx";
import { storedBook } from "../addressbook/book/storedBook";
import { DeepLinkBloc } from "../bridges/DeepLinkBloc";
import { PortixAcctra } from "../bridges/PortixAcctra";
import { ClickUtil } from "../core/ClickUtil";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { KVToast } from "../core/KVToast";
import { KVLogger, unawaited } from "../core/log/KVLogger";
import { loadDoor } from "../core/navigation/doors";
import { TabBarManager } from "../core/navigation/TabBarManager";
import { NetUtil } from "../core/phone/NetUtil";
import { LocalDataManager } from "../core/preferences/LocalDataManager";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { comebackReport } from "../core/reports/comeback";
import { getLocale, KVLocale } from "../core/texts/KVLocale";
import { KVLoginUtil } from "../login/KVLoginUtil";
import { welcome } from "../login/welcome";
import { endNewVisit, isNewVisit } from "../platform/isNewVisit";
import { onLifeCycle } from "../platform/lifeCycle";
import { AppUpdate } from "../session/AppUpdate";
import { followLink, keptGuest, keptLink } from "../session/keptLink";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserModel } from "../session/UserModel";
import { bringUpToDate, homeTabs, loadAddressBook, showTab } from "./home/homeTabs";

const tag = "KVAppWidget";
const session = UserModel.userModelStore;
/** Whether a guest uses this tab, also while a reload leads him back to his meeting. */
const isGuestHere = () => session.isAnonymous || keptLink.isOfGuest;
const isAgreementPending = () => LocalDataManager.localDataManager.shouldShowPrivacyAlert();

/** Decides what the root page shows, and what the app does at the start and after each sign-in or sign-out. */
export class KVAppState {
  /** Whether the entry page is shown instead of the home tabs. */
  isShowLogin = true;

  constructor() {
    makeAutoObservable(this, {}, { name: "KVAppState", deep: false });
    if (!isNewVisit) return;
    // Somebody else may have been a guest in this tab.
    keptGuest.text = "";
    if (keptLink.isOfGuest) keptLink.meetingUrl = "";
  }

  /** The entry page is for guests, and for users who have not accepted the terms yet or are not signed in. */
  async chooseScreen(): Promise<void> {
    const isPending = await isAgreementPending();
    const isShowLogin = isPending || !(await LocalStorage.getInt("kLastLoginedUidKey")) || isGuestHere();
    runInAction(() => {
      this.isShowLogin = isShowLogin;
    });
    if (!isShowLogin) void homeTabs[TabBarManager.selectIndex]?.load();
  }

  async start(): Promise<void> {
    onLifeCycle((state) => {
      KVLogger.logInfo(state, "KVAPP");
      if (state === "resumed") unawaited(this.comeBack(), tag);
    });
    NetUtil.listenNetworkStatus(() => this.refresh());
    PortixAcctra.addMeetingsListener(() => this.refresh());
    reaction(
      () => meetingRoomManager.inMeeting,
      (inMeeting) => {
        if (inMeeting) return;
        // The leave request was sent before, so the servers' answers already reflect it.
        this.refresh();
        // A guest has just left: the session signs in the account of the other tab by itself.
        if (session.isLogined) unawaited(followOtherTab(), tag);
      },
    );
    session.addChangeLoginCallback((isLogin) => this.onChangeLogin(isLogin));
    // After a sign-in, the home page opens when the chat is ready. Its code loads meanwhile.
    when(
      () => this.isShowLogin && session.isLogined && !session.isAnonymous,
      () => void homeTabs[0]?.load(),
    );
    unawaited(this.followLinks(), tag);
    reaction(
      () => this.isShowLogin,
      (isShowLogin) => isShowLogin && welcome(),
      { fireImmediately: true },
    );
    // The server sends the texts of invitations in the user's language, so get them again when it changes.
    reaction(
      () => KVLocale.of().languageCode,
      () => unawaited(askForTexts(), tag),
      { delay: 150 },
    );
    // The app reads the clipboard only after the user has accepted the terms.
    when(
      () => SDKInitialize.didInit,
      () => {
        comebackReport();
        setTimeout(() => unawaited(offerCopiedMeeting(false), tag), 2000);
      },
    );
    unawaited(SDKInitialize.initBeforeCheckPermission(), tag);
    if (!(await isAgreementPending())) await SDKInitialize.initLaunch();
  }

  /** On the first page, only a second press within a second leaves the app. */
  mayLeave(): boolean {
    const isSecondPress = ClickUtil.isFastClick("leave_app");
    if (!isSecondPress) KVToast.show(getLocale("Click_more_exit"));
    return isSecondPress;
  }

  /** Reloads the current home tab's data. Not during a meeting, as the end of the meeting does that anyway. */
  private refresh(): void {
    if (!this.isShowLogin && !meetingRoomManager.inMeeting) bringUpToDate();
  }

  private async comeBack(): Promise<void> {
    if (await followOtherTab()) return;
    this.refresh();
    if (SDKInitialize.didInit) await offerCopiedMeeting(true);
  }

  private onChangeLogin(isLogin: boolean): void {
    const comesFromEntryPage = this.isShowLogin;
    unawaited(this.chooseScreen(), tag);
    if (!isLogin) unawaited(forgetBook(), tag);
    if (!isLogin || session.isAnonymous) return;
    if (!comesFromEntryPage && session.userInfo.isNew) void KVLoginUtil.askNewUser();
    unawaited(askForTexts(), tag);
    unawaited(loadAddressBook(), tag);
    // During an automatic sign-in, the user may already have chosen a tab.
    showTab(comesFromEntryPage ? 0 : TabBarManager.selectIndex);
    setTimeout(() => {
      if (NetUtil.hasNetwork()) void AppUpdate.checkUpdate(0);
    }, 350);
  }

  /** Follows the link that opened the app, or one that was interrupted by a reload. */
  private async followLinks(): Promise<void> {
    if (isNewVisit) {
      // Somebody else may have opened the stored link.
      if (this.isShowLogin) keptLink.meetingUrl = "";
      endNewVisit();
    }
    DeepLinkBloc.addListener({ onLink: followLink });
    const isKnownWhoIsHere = new Promise<void>((resolve) => {
      const stop = session.addChangeLoginCallback(() => {
        stop();
        resolve();
      });
    });
    const link = (await DeepLinkBloc.startUri()) || keptLink.meetingUrl;
    keptLink.meetingUrl = link;
    if (!link) return;
    // Preload the code for joining while the app is still starting.
    const isDoorLoaded = loadDoor("joinByLink");
    void loadDoor("meetingRoom");
    // A signed-in user sees at once that his meeting opens. Others see the entry page, and can already tap there: the
    // link waits until the app knows that nobody is signed in.
    if (this.isShowLogin) await Promise.all([isKnownWhoIsHere.then(() => SDKInitialize.settled()), isDoorLoaded]);
    followLink(link, this.isShowLogin && keptLink.isOfGuest);
  }
}

/**
 * Reloads the page if the user has signed in or out in another tab, except during a meeting. Returns whether it does.
 */
async function followOtherTab(): Promise<boolean> {
  const uid = String((await LocalStorage.getInt("kLastLoginedUidKey")) ?? 0);
  if (!SDKInitialize.didInit || isGuestHere() || meetingRoomManager.inMeeting || uid === session.uid) return false;
  // Right after a meeting, the browser would still ask whether he wants to leave the page.
  await DeepLinkBloc.kickoffForegroundService(false);
  location.reload();
  return true;
}

/** Whoever uses this browser next must not find the colleagues' numbers. */
async function forgetBook(): Promise<void> {
  // A guest has left, but somebody has signed in in another tab.
  if (await LocalStorage.getInt("kLastLoginedUidKey")) return;
  await storedBook.remove();
}

async function offerCopiedMeeting(isBack: boolean): Promise<void> {
  const { KVMeetingJoinUtils } = await import("../links/KVMeetingJoinUtils");
  await KVMeetingJoinUtils.checkClipboard({ isBack });
}

async function askForTexts(): Promise<void> {
  if (!session.isLogined || session.isAnonymous) return;
  const { UConfigModel } = await import("../session/remoteConfig/UConfigModel");
  await UConfigModel.uConfigStore.request();
}
