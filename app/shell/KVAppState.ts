import { makeAutoObservable, reaction, runInAction, when } from "mobx";
import { DeepLinkBloc } from "../bridges/DeepLinkBloc";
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
import { onLifeCycle } from "../platform/lifeCycle";
import { AppUpdate } from "../session/AppUpdate";
import { followLink, keptLink } from "../session/keptLink";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserModel } from "../session/UserModel";
import { bringUpToDate, homeTabs, loadAddressBook, showTab } from "./home/homeTabs";

const tag = "KVAppWidget";
const session = UserModel.userModelStore;
const isAgreementPending = () => LocalDataManager.localDataManager.shouldShowPrivacyAlert();

/** What the root page shows, and what the app does when it starts and whenever somebody signs in or out. */
export class KVAppState {
  /** The entry page in place of the home tabs. */
  isShowLogin = true;

  constructor() {
    makeAutoObservable(this, {}, { name: "KVAppState", deep: false });
  }

  /** The entry page is for whoever has yet to agree to the app's terms, or to sign in. */
  async chooseScreen(): Promise<void> {
    const isShowLogin = (await isAgreementPending()) || !(await LocalStorage.getInt("kLastLoginedUidKey"));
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
    reaction(
      () => meetingRoomManager.inMeeting,
      (inMeeting) => {
        if (inMeeting) return;
        // The leave went out first, so the servers know of it when they answer.
        this.refresh();
        unawaited(followOtherTab(), tag);
      },
    );
    session.addChangeLoginCallback((isLogin) => this.onChangeLogin(isLogin));
    unawaited(this.followLinks(), tag);
    reaction(
      () => this.isShowLogin,
      (isShowLogin) => isShowLogin && welcome(),
      { fireImmediately: true },
    );
    // The texts of invitations come in the user's language.
    reaction(
      () => KVLocale.of().languageCode,
      () => unawaited(askForTexts(), tag),
      { delay: 150 },
    );
    // Before he has agreed, nobody reads the user's clipboard.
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

  /** The first page is left only by a second press within a second. */
  mayLeave(): boolean {
    const isSecondPress = ClickUtil.isFastClick("leave_app");
    if (!isSecondPress) KVToast.show(getLocale("Click_more_exit"));
    return isSecondPress;
  }

  /** Whatever the home tab shows may be out of date. An open meeting comes first, and its end refreshes the tab, too. */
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
    if (!isLogin || session.isAnonymous) return;
    if (!comesFromEntryPage && session.userInfo.isNew) void KVLoginUtil.askNewUser();
    unawaited(askForTexts(), tag);
    unawaited(loadAddressBook(), tag);
    // Who was signed in automatically may have chosen a tab meanwhile.
    showTab(comesFromEntryPage ? 0 : TabBarManager.selectIndex);
    setTimeout(() => {
      if (NetUtil.hasNetwork()) void AppUpdate.checkUpdate(0);
    }, 350);
  }

  /** The link that opened the app, or one that a reload has interrupted. */
  private async followLinks(): Promise<void> {
    DeepLinkBloc.addListener({ onLink: followLink });
    const isKnownWhoIsHere = new Promise<void>((resolve) => {
      const stop = session.addChangeLoginCallback(() => {
        stop();
        resolve();
      });
    });
    const link = (await DeepLinkBloc.startUri()) || keptLink.meetingUrl;
    if (!link) return;
    keptLink.meetingUrl = link;
    // All that the way into the room needs, while the app is still starting.
    const isDoorLoaded = loadDoor("joinByLink");
    void loadDoor("meetingRoom");
    // Whoever is signed in sees from the start that his meeting opens. The others have the entry page before them: as long
    // as the app cannot say more than that they are not signed in, their taps come first.
    if (this.isShowLogin) await Promise.all([isKnownWhoIsHere.then(() => SDKInitialize.settled()), isDoorLoaded]);
    followLink(link);
  }
}

/**
 * Whoever signed in or out in another tab did so for this one too. Only an open meeting goes on. Answers whether the page
 * loads anew.
 */
async function followOtherTab(): Promise<boolean> {
  const uid = String((await LocalStorage.getInt("kLastLoginedUidKey")) ?? 0);
  if (!SDKInitialize.didInit || session.isAnonymous || meetingRoomManager.inMeeting || uid === session.uid)
    return false;
  location.reload();
  return true;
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
