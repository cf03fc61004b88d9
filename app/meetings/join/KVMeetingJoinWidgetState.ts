import { action, computed, makeObservable, observable } from "mobx";
import { isReadableName } from "../../../protocol/isNickname";
import { unawaited } from "../../core/log/KVLogger";
import type { Doors } from "../../core/navigation/doors";
import { NetUtil } from "../../core/phone/NetUtil";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { getLocale } from "../../core/texts/KVLocale";
import { checkNickNameIsValid } from "../../requests/checkNickNameIsValid";
import { SDKInitialize } from "../../session/SDKInitialize";
import { UserInfo } from "../../session/UserInfo";
import { JoinPageState, type PageRoad, readMeetingId } from "./JoinPageState";
import { joinMeeting } from "./joinMeeting";

const tag = "KVMeetingJoinWidget";
/** The preference with the number of the last meeting that admitted the user. */
const meetingIdKey = "key_koin_meetting_id";

/** How a signed-in user joins. */
export class KVMeetingJoinWidgetState extends JoinPageState {
  closeMic: boolean;
  closeCamera: boolean;
  /** Undefined while the user keeps the profile's name. */
  private editedNick: string | undefined;
  /** Whether a meeting has admitted the user. */
  private joined = false;

  constructor(private readonly opened: Doors["joinMeeting"]) {
    super(tag);
    const { meetingId, password, showMeetingIdInput, disableMic = false, disableCamera = false } = opened;
    this.closeMic = disableMic;
    this.closeCamera = disableCamera;
    makeObservable<KVMeetingJoinWidgetState, "editedNick">(this, {
      closeMic: observable,
      closeCamera: observable,
      editedNick: observable,
      nick: computed,
      setNick: action,
      setCloseMic: action,
      setCloseCamera: action,
    });
    if (meetingId) this.setMeetingId(meetingId, password);
    else if (showMeetingIdInput) unawaited(this.fillIn(), tag);
  }

  get nick(): string {
    return this.editedNick ?? UserInfo.userInfo.getScreenName();
  }

  get showMeetingIdInput(): boolean {
    return this.opened.showMeetingIdInput;
  }

  setNick(nick: string): void {
    this.editedNick = nick;
    this.edited();
  }

  setCloseMic(closeMic: boolean): void {
    this.closeMic = closeMic;
  }

  setCloseCamera(closeCamera: boolean): void {
    this.closeCamera = closeCamera;
  }

  override dispose(): void {
    super.dispose();
    if (!this.joined) KVMeetingReport.reportJoinMeetingAlert(2);
  }

  protected override async actionJoin(road: PageRoad): Promise<string | undefined> {
    KVMeetingReport.reportJoinMeetingAlert(1);
    const { nick, closeMic, closeCamera, startTime } = this;
    const typedId = this.meetingId;
    const meetingId = readMeetingId(typedId);
    if (this.showMeetingIdInput && !typedId) return getLocale("Meeting_Please_enter_this_ID");
    if (!isReadableName(nick)) return getLocale("Meeting_please_input_nick");
    if (!meetingId) return getLocale("Meeting_input_right_meetingid");
    if (!NetUtil.hasNetwork()) return getLocale("Sign_bad_network");
    await SDKInitialize.settled();
    const refusal = this.editedNick !== undefined && (await checkNickNameIsValid(nick));
    if (refusal) return refusal;

    const { source, nick: oldNick = UserInfo.userInfo.nick } = this.opened;
    return joinMeeting(
      { meetingId, nick, closeMic, closeCamera, source, startTime, oldNick },
      {
        ...road,
        // Reports of joins with a typed password have no source.
        withAskedPassword: { source: undefined },
        onAdmitted: () => {
          this.joined = true;
          KVMeetingReport.reportNewMeetingJoinResult(typedId, 1, 0);
          unawaited(LocalStorage.set(meetingIdKey, typedId), tag);
        },
      },
    );
  }

  /** Fills in the last meeting's number, unless the user has already typed one. */
  private async fillIn(): Promise<void> {
    const stored = await LocalStorage.get(meetingIdKey);
    if (stored && !this.meetingId) this.setMeetingId(stored);
  }
}
