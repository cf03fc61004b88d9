import { makeAutoObservable } from "mobx";
import { MeetingService } from "../../../protocol/catalogue";
import { asText, recordOf } from "../../bridges/wire/readers";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { send, toRefusal } from "../../requests/send";

const tag = "UConfigModelBase";
const mostRetries = 8;

/** The texts of invitations. If one is missing or empty, the app uses its own. */
const readUConfig = recordOf({
  /** "##AAAAA##" stands for the meeting number. */
  inviteMeeting: recordOf({ joinMeetingDesc: asText, desc: asText }),
  inviteDownload: recordOf({ actionAlert: asText }),
});

/** Gets the texts of invitations from the meeting service, in the user's language. */
export class UConfigModel {
  static readonly uConfigStore = new UConfigModel();

  uConfig: ReturnType<typeof readUConfig> = {};
  private retryCount = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "UConfigModelBase", deep: false });
  }

  /** Retries a limited number of times. Never rejects. */
  async request(): Promise<void> {
    const called = MeetingService.vmtgMtgmgrGetPresetDoc;
    const { rescode, description, PresetDoc } = await send(called, {}).catch(toRefusal(called));
    if (rescode === 0) this.read(PresetDoc);
    else {
      KVLogger.logError(`${rescode} ${description}`, tag);
      this.retry();
    }
  }

  private read(document: string): void {
    try {
      this.uConfig = readUConfig(JSON.parse(document));
    } catch {
      KVLogger.logError(`decode fail ${document}`, tag);
    }
  }

  private retry(): void {
    if (this.retryCount >= mostRetries) return;
    this.retryCount += 1;
    KVLogger.logInfo(`retrying _retryCount = ${this.retryCount}`, tag);
    setTimeout(() => unawaited(this.request(), tag), this.retryCount * 2000);
  }
}
