import { PortixAcctra, type PortixAcctraUser } from "../bridges/PortixAcctra";
import { PortixTallyo } from "../bridges/PortixTallyo";
import { Listeners } from "../bridges/wire/Listeners";
import { KVConfig } from "../core/KVConfig";
import { KVToast } from "../core/KVToast";
import { KVLogger, unawaited } from "../core/log/KVLogger";
import { KVRouter } from "../core/navigation/KVRouter";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { KVLoginReport } from "../core/reports/KVLoginReport";
import { KVMetricsReporter } from "../core/reports/KVMetricsReporter";
import { signedIn } from "../core/signedIn";
import { getLocale } from "../core/texts/KVLocale";
import { AppUpdate } from "./AppUpdate";
import { ChattoInit } from "./ChattoInit";
import { type KickOff, KickOffListener } from "./KickOffListener";
import { KVAnonymousModel } from "./KVAnonymousModel";
import { KVPermissionModel } from "./KVPermissionModel";
import { keptGuest, keptLink } from "./keptLink";
import { UserInfo } from "./UserInfo";

const nobody = "0";
const signedOutInOtherPage = 1;
const noAnswer = -1;
const tag = "TAG_LOGIN";

/** An open room, which the user must leave before he is signed out. */
interface RoomToLeave {
  /** Leaves the room, then calls `UserModel.endByKickOff`. */
  onUserKickOff(why: KickOff): void;
}

/** Signs users in and out, and tells the listeners. `signedIn` holds the current user. */
export class UserModel {
  static readonly userModelStore = new UserModel();

  readonly userInfo = UserInfo.userInfo;
  /** Set by the room while its media run. */
  currentRoomController: RoomToLeave | undefined;

  private readonly listeners = new Listeners<{ onChange(isLogin: boolean): void }>();
  /** How often the user has changed. Tells code after an await whether he has changed meanwhile. */
  private changes = 0;
  /** The token of a guest. */
  private token = "";

  get uid(): string {
    return signedIn.uid;
  }

  get isLogined(): boolean {
    return signedIn.uid !== nobody;
  }

  get isAnonymous(): boolean {
    return signedIn.isAnonymous;
  }

  /** A one-time ticket that proves the user's identity to web pages and the media room. */
  get opt(): Promise<string | undefined> {
    return this.isAnonymous ? Promise.resolve(this.token) : PortixAcctra.getOpt({ appId: KVConfig.getAppID() });
  }

  /** Called after each sign-in, once the chat is ready, and each sign-out. Returns a function that removes it. */
  addChangeLoginCallback(onChange: (isLogin: boolean) => void): () => void {
    const listener = { onChange };
    this.listeners.add(listener);
    return () => this.listeners.remove(listener);
  }

  /** Signs in the user of the last session. Called once, when the account SDK is ready. */
  async internalInit(): Promise<void> {
    PortixAcctra.addOnKickOffListener((why) => this.onKickOff(why));
    PortixAcctra.addAnonymousLoginTokenListener(() => unawaited(this.renewToken(), tag));
    // After a reload, a guest is still one, also if somebody has signed in in another tab.
    if (!keptLink.isOfGuest && (await this.signInStored())) return;
    if (!this.isLogined) await this.setUid(nobody);
  }

  /** Must follow every sign-in with an account. If `needDoJumpRoom` is false, the caller follows the stored link. */
  async loginSuccess(user: PortixAcctraUser, { needDoJumpRoom = true } = {}): Promise<void> {
    // He may have tried to follow it as a guest before.
    keptLink.keep(keptLink.meetingUrl, false);
    await this.enter(user);
    if (needDoJumpRoom) keptLink.doJumpRoomIfHasMeetingUrl();
  }

  /** Returns whether the service accepts the guest. */
  async anonymousLogin(uid: string, token: string): Promise<boolean> {
    const { success, message, code } = await PortixAcctra.anonymousLogin({ uid, token });
    KVLogger.logInfo(`anonymousLogin result ${success}, msg:${message}`, tag);
    this.token = token;
    // Without an answer he is still the same guest. The service may have ended his former token, but not this one.
    keptGuest.text = success || code === noAnswer ? `${uid} ${token}` : "";
    // A new token for the same guest is no new sign-in, so his open meeting goes on. He need not wait for the chat: the
    // service answers his requests in their order.
    if (success && !(this.isAnonymous && uid === this.uid)) unawaited(this.setUid(uid, true), tag);
    return success;
  }

  /** Signs out a guest. Ignored for users with an account. */
  anonymousLogout(): void {
    if (this.isAnonymous) this.logout();
  }

  logout(): void {
    const { isAnonymous, uid } = this;
    if (isAnonymous) PortixAcctra.anonymousLogout({ uid });
    else {
      PortixAcctra.logout();
      this.store(nobody);
    }
    this.token = "";
    keptGuest.text = "";
    keptLink.meetingUrl = "";
    AppUpdate.forgetCheck();
    unawaited(ChattoInit.logout(), tag);
    unawaited(this.setUid(nobody), tag);
    // Somebody may have signed in in another tab while the guest was here.
    if (isAnonymous) unawaited(this.signInStored(), tag);
  }

  /** Signs the user out and tells him why. */
  endByKickOff(why: KickOff): void {
    this.logout();
    KVRouter.popToRoot();
    KVToast.show(KickOffListener.getKickOffMessage(why));
  }

  private onKickOff(why: KickOff): void {
    KVLogger.logInfo(`addOnKickOffListener:${JSON.stringify(why)}`, tag);
    if (this.currentRoomController) this.currentRoomController.onUserKickOff(why);
    // Reload only: another user may already be signed in there, and a sign-out here would also sign him out.
    else if (why.code === signedOutInOtherPage) location.reload();
    else this.endByKickOff(why);
  }

  /** Signs in the account that last signed in on this device. Returns false if it has signed out, or if there is none. */
  private async signInStored(): Promise<boolean> {
    const storedUid = await LocalStorage.getInt("kLastLoginedUidKey");
    if (!storedUid) return false;
    await this.userInfo.restore(String(storedUid));
    await this.autoLogin();
    return true;
  }

  /** Guests are never stored, so a restart does not resume their sessions. */
  private store(uid: string): void {
    unawaited(LocalStorage.setInt("kLastLoginedUidKey", Number(uid)), tag);
  }

  private async autoLogin(): Promise<void> {
    const before = this.changes;
    const { code, data: user } = await PortixAcctra.autoLogin();
    if (this.changes !== before) {
      // The user has signed in or out meanwhile. If he signed out, the automatic sign-in must be undone.
      if (!this.isLogined) PortixAcctra.logout();
      return;
    }
    if (user) await this.enter(user);
    else {
      KVToast.show(getLocale("Auto_login_fail"));
      this.logout();
      KVRouter.popToRoot();
    }
    KVLoginReport.reportLoginCallbackClick("", user ? "1" : "2", code);
    KVMetricsReporter.reportLoginResult(code);
  }

  private async enter({ uid, headerUrl = "", nickName = "", isNewUser = false }: PortixAcctraUser): Promise<void> {
    this.store(uid);
    const entered = this.setUid(uid);
    this.userInfo.isNew = isNewUser;
    // Offline, these values are from the last sign-in, so the stored profile is newer.
    if (!this.userInfo.nick) this.userInfo.change({ headUrl: headerUrl, nick: nickName });
    unawaited(askForProfile(), tag);
    await entered;
  }

  private async renewToken(): Promise<void> {
    const { uid } = this;
    const { rescode, token } = await KVAnonymousModel.updateToken(uid, this.token);
    if (rescode === 0 && token && uid === this.uid) await this.anonymousLogin(uid, token);
  }

  /** The only place where the user changes. All state is set before the first await. */
  private async setUid(uid: string, isAnonymous = false): Promise<void> {
    this.changes += 1;
    const change = this.changes;
    this.userInfo.belongTo(uid);
    KVPermissionModel.permissionStore.setPermissionFlag(0);
    signedIn.change({ uid, isAnonymous, areaCode: 0 });
    if (this.isLogined) {
      PortixTallyo.updateUid({ uid });
      await ChattoInit.login(uid);
    }
    if (change === this.changes) this.listeners.tell("onChange", this.isLogined);
  }
}

/** Loads the request code late, because the first screen does not need it. */
async function askForProfile(): Promise<void> {
  const { KVUserInfoPBModel } = await import("./KVUserInfoPBModel");
  await KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
}
