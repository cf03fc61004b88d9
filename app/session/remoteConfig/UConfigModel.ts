import { makeAutoObservable } from "mobx";
import { MeetingService } from "../../../protocol/catalogue";
import { asText, recordOf } from "../../bridges/wire/readers";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { send, toRefusal } from "../../requests/send";

const tag = "UConfigModelBase";
const mostRetries = 8;

/** What invitations say. Where a text is missing or empty, the app has words of its own. */
const readUConfig = recordOf({
  /** "##AAAAA##" stands for the meeting number. */
  inviteMeeting: recordOf({ joinMeetingDesc: asText, desc: asText }),
  inviteDownload: recordOf({ actionAlert: asText }),
});

/** The document of the meeting service with the texts of invitations, in the user's language. */
export class UConfigModel {
  static readonly uConfigStore = new UConfigModel();

  uConfig: ReturnType<typeof readUConfig> = {};
  private retryCount = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "UConfigModelBase", deep: false });
  }

  /** Tries again when it fails, but not for ever. Never rejects. */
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
