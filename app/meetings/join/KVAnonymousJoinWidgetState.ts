import { action, computed, makeObservable, observable } from "mobx";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { NetUtil } from "../../core/phone/NetUtil";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { TallyoInit } from "../../core/reports/TallyoInit";
import { getLocale } from "../../core/texts/KVLocale";
import { checkNickNameIsValid } from "../../requests/checkNickNameIsValid";
import { barText } from "../../session/barText";
import { type GetTokenRsp, KVAnonymousModel } from "../../session/KVAnonymousModel";
import { SDKInitialize } from "../../session/SDKInitialize";
import { UserModel } from "../../session/UserModel";
import { JoinPageState, type PageRoad, readMeetingId } from "./JoinPageState";
import { joinMeeting } from "./joinMeeting";

const tag = "KVAnonymousJoinWidget";
/** Hold what the last meeting that took a guest from here was joined with. */
const nickKey = "kAnoyNick";
const meetingIdKey = "kAnoyMid";

/** How a guest joins, who has no account. */
export class KVAnonymousJoinWidgetState extends JoinPageState {
  nick = "";
  cameraOn = false;
  mute = false;

  constructor(meetingId = "") {
    super(tag);
    makeObservable(this, {
      nick: observable,
      cameraOn: observable,
      mute: observable,
      isFilledIn: computed,
      setNick: action,
      setCameraOn: action,
      setMute: action,
    });
    this.setMeetingId(meetingId);
    unawaited(this.fillIn(), tag);
  }

  get isFilledIn(): boolean {
    return this.meetingId !== "" && this.nick !== "";
  }

  setNick(nick: string): void {
    this.nick = nick;
  }

  setCameraOn(cameraOn: boolean): void {
    this.cameraOn = cameraOn;
  }

  setMute(mute: boolean): void {
    this.mute = mute;
  }

  protected override async actionJoin(road: PageRoad): Promise<string | undefined> {
    if (!(await SDKInitialize.initLaunch())) return undefined;
    if (!NetUtil.hasNetwork()) return getLocale("Sign_bad_network");
    await SDKInitialize.settled();
    const { nick, startTime } = this;
    const refusal = (await checkNickNameIsValid(nick)) ?? (await signIn(road.signal));
    if (refusal) return refusal;

    // Read now: a number from the clipboard may have come meanwhile.
    const meetingId = readMeetingId(this.meetingId);
    if (!meetingId) return getLocale("Meeting_input_right_meetingid");
    return joinMeeting(
      {
        meetingId,
        nick,
        closeMic: this.mute,
        closeCamera: !this.cameraOn,
        source: "fromAnony",
        startTime,
        oldNick: nick,
      },
      {
        ...road,
        isGuest: true,
        // The reports count joins by password without their time and the former name.
        withAskedPassword: { startTime: undefined, oldNick: undefined },
        onAdmitted: () => {
          unawaited(LocalStorage.set(nickKey, nick), tag);
          unawaited(LocalStorage.set(meetingIdKey, meetingId), tag);
        },
      },
    );
  }

  /** Offers the last join again, unless the user was quicker. */
  private async fillIn(): Promise<void> {
    const [nick, meetingId] = await Promise.all([LocalStorage.get(nickKey), LocalStorage.get(meetingIdKey)]);
    if (!nick || !meetingId) return;
    if (!this.nick) this.setNick(nick);
    if (!this.meetingId) this.setMeetingId(meetingId);
  }
}

/** Signs in with an identity for this device. Answers why not. */
async function signIn(signal: AbortSignal): Promise<string | undefined> {
  const identity = await getIdentity();
  // The user may be signed in with an account by now.
  signal.throwIfAborted();
  const barred = barText(identity);
  if (barred) return barred;
  const { rescode, uid, token } = identity;
  const isSignedIn = rescode === 0 && uid && token && (await UserModel.userModelStore.anonymousLogin(uid, token));
  return isSignedIn ? undefined : getLocale("Login_anony_failed");
}

async function getIdentity(): Promise<GetTokenRsp> {
  try {
    return await KVAnonymousModel.getToken(await TallyoInit.deviceID());
  } catch (error) {
    KVLogger.logError(`No identity for a guest: ${error}`, tag);
    return {};
  }
}
