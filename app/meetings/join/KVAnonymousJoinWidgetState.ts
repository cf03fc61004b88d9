import { action, computed, makeObservable, observable } from "mobx";
import { unawaited } from "../../core/log/KVLogger";
import type { Doors } from "../../core/navigation/doors";
import { NetUtil } from "../../core/phone/NetUtil";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { getLocale } from "../../core/texts/KVLocale";
import { checkNickNameIsValid } from "../../requests/checkNickNameIsValid";
import { SDKInitialize } from "../../session/SDKInitialize";
import { JoinPageState, type PageRoad, readMeetingId } from "./JoinPageState";
import { alreadyJoinedText } from "./joinedMeetings";
import { joinMeeting } from "./joinMeeting";
import { signInAsGuest } from "./signInAsGuest";

const tag = "KVAnonymousJoinWidget";
/** The preferences with the name and the number of the guest's last successful join. */
const nickKey = "kAnoyNick";
const meetingIdKey = "kAnoyMid";

/** How a guest joins, without an account. */
export class KVAnonymousJoinWidgetState extends JoinPageState {
  nick = "";
  cameraOn = false;
  mute = false;

  constructor({ meetingId = "", password }: Doors["anonymousJoin"] = {}) {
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
    this.setMeetingId(meetingId, password);
    unawaited(this.fillIn(), tag);
  }

  get isFilledIn(): boolean {
    return this.meetingId !== "" && this.nick.trim() !== "";
  }

  setNick(nick: string): void {
    this.nick = nick;
    this.edited();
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
    const refusal =
      // In two tabs, a guest would be two members, who hear each other.
      (await alreadyJoinedText(readMeetingId(this.meetingId))) ??
      (await checkNickNameIsValid(nick)) ??
      (await signInAsGuest(road.signal));
    if (refusal) return refusal;

    // Read only now: the clipboard may have filled in a number meanwhile.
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
        // Reports of joins with a typed password have no start time and no former name.
        withAskedPassword: { startTime: undefined, oldNick: undefined },
        onAdmitted: () => {
          unawaited(LocalStorage.set(nickKey, nick), tag);
          unawaited(LocalStorage.set(meetingIdKey, meetingId), tag);
        },
      },
    );
  }

  /** Fills in the last name and number, unless the user has already typed them. */
  private async fillIn(): Promise<void> {
    const [nick, meetingId] = await Promise.all([LocalStorage.get(nickKey), LocalStorage.get(meetingIdKey)]);
    if (!nick || !meetingId) return;
    if (!this.nick) this.setNick(nick);
    if (!this.meetingId) this.setMeetingId(meetingId);
  }
}
