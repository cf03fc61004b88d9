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
import { keptLink } from "./keptLink";
import { UserInfo } from "./UserInfo";

const nobody = "0";
const signedOutInOtherPage = 1;
const tag = "TAG_LOGIN";

/** An open room, which has to be left before its user can be signed out. */
interface RoomToLeave {
  /** Ends with `UserModel.endByKickOff`. */
  onUserKickOff(why: KickOff): void;
}

/** Signs people in and out, and tells whoever signed up here. Who is signed in stands in `signedIn`. */
export class UserModel {
  static readonly userModelStore = new UserModel();

  readonly userInfo = UserInfo.userInfo;
  /** Set by the room while its media run. */
  currentRoomController: RoomToLeave | undefined;

  private readonly listeners = new Listeners<{ onChange(isLogin: boolean): void }>();
  /** Counts them, so that whoever waits notices that another change has come. */
  private changes = 0;
  /** A guest's. */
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

  /** A ticket that proves once who the user is: to web pages, to the media room. */
  get opt(): Promise<string | undefined> {
    return this.isAnonymous ? Promise.resolve(this.token) : PortixAcctra.getOpt({ appId: KVConfig.getAppID() });
  }

  /** Hears of each change, when the chat is ready for the new user. The answer ends it. */
  addChangeLoginCallback(onChange: (isLogin: boolean) => void): () => void {
    const listener = { onChange };
    this.listeners.add(listener);
    return () => this.listeners.remove(listener);
  }

  /** Signs in whoever was signed in when the app closed. Comes once, when the account SDK is ready. */
  async internalInit(): Promise<void> {
    PortixAcctra.addOnKickOffListener((why) => this.onKickOff(why));
    PortixAcctra.addAnonymousLoginTokenListener(() => unawaited(this.renewToken(), tag));
    const storedUid = await LocalStorage.getInt("kLastLoginedUidKey");
    if (storedUid) {
      await this.userInfo.restore(String(storedUid));
      await this.autoLogin();
    } else if (!this.isLogined) await this.setUid(nobody);
  }

  /** After any sign-in. Without `needDoJumpRoom` the caller follows the kept link himself. */
  async loginSuccess(user: PortixAcctraUser, { needDoJumpRoom = true } = {}): Promise<void> {
    await this.enter(user);
    if (needDoJumpRoom) keptLink.doJumpRoomIfHasMeetingUrl();
  }

  /** Answers whether the service takes the guest. */
  async anonymousLogin(uid: string, token: string): Promise<boolean> {
    const { success, message } = await PortixAcctra.anonymousLogin({ uid, token });
    KVLogger.logInfo(`anonymousLogin result ${success}, msg:${message}`, tag);
    this.token = token;
    // With a new token for the same guest nothing changes, and his open meeting goes on.
    if (success && !(this.isAnonymous && uid === this.uid)) await this.setUid(uid, true);
    return success;
  }

  /** Ends a guest's session, and no other. */
  anonymousLogout(): void {
    if (this.isAnonymous) this.logout();
  }

  logout(): void {
    if (this.isAnonymous) PortixAcctra.anonymousLogout({ uid: this.uid });
    else PortixAcctra.logout();
    this.token = "";
    keptLink.meetingUrl = "";
    AppUpdate.forgetCheck();
    unawaited(ChattoInit.logout(), tag);
    unawaited(this.setUid(nobody), tag);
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
    // By now somebody else may be signed in there, whom a sign-out here would put out.
    else if (why.code === signedOutInOtherPage) location.reload();
    else this.endByKickOff(why);
  }

  private async autoLogin(): Promise<void> {
    const before = this.changes;
    const { code, data: user } = await PortixAcctra.autoLogin();
    if (this.changes !== before) {
      // The user did not wait for it. If he signed out, that has to count.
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
    const entered = this.setUid(uid);
    this.userInfo.isNew = isNewUser;
    // Without a connection this is as old as the last sign-in, so what the device has kept counts more.
    if (!this.userInfo.nick) this.userInfo.change({ headUrl: headerUrl, nick: nickName });
    unawaited(askForProfile(), tag);
    await entered;
  }

  private async renewToken(): Promise<void> {
    const { uid } = this;
    const { rescode, token } = await KVAnonymousModel.updateToken(uid, this.token);
    if (rescode === 0 && token && uid === this.uid) await this.anonymousLogin(uid, token);
  }

  /** The one place where the user changes. Everything is written before the first wait. */
  private async setUid(uid: string, isAnonymous = false): Promise<void> {
    this.changes += 1;
    const change = this.changes;
    this.userInfo.belongTo(uid);
    KVPermissionModel.permissionStore.setPermissionFlag(0);
    signedIn.change({ uid, isAnonymous, areaCode: 0 });
    // A restart never resumes a guest's session.
    if (!isAnonymous) unawaited(LocalStorage.setInt("kLastLoginedUidKey", Number(uid)), tag);
    if (this.isLogined) {
      PortixTallyo.updateUid({ uid });
      await ChattoInit.login(uid);
    }
    if (change === this.changes) this.listeners.tell("onChange", this.isLogined);
  }
}

/** Requests are loaded with the first sign-in: the first screen does without them. */
async function askForProfile(): Promise<void> {
  const { KVUserInfoPBModel } = await import("./KVUserInfoPBModel");
  await KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
}
