import { makeAutoObservable, runInAction } from "mobx";
import type { Value, ValueMap } from "../../../protocol/values";
import { asList, asMap, asNumber, asText, orNone } from "../../bridges/wire/readers";
import { KVLogger } from "../../core/log/KVLogger";
import { androidFacts, iosFacts } from "../../platform/device/deviceFacts";
import { isIOS } from "../../platform/device/platformKind";
import { KVHTTP } from "../../requests/KVHTTP";

const tag = "KVConfaConfigModel";

/** Settings from the configuration service. Without an answer they stay unchanged. */
export class KVConfaConfigModel {
  static readonly confaConfigModel = new KVConfaConfigModel();

  /** This phone is too weak for some features. */
  isLowDevice = false;
  /** After a meeting of at least this many seconds, the user is asked to rate it. */
  meetingShowTime: number | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "_KVConfaConfigModel", deep: false });
  }

  /** Never rejects. */
  async queryConfig(): Promise<void> {
    const os = isIOS() ? "iOS" : "Android";
    const { model } = isIOS() ? iosFacts() : await androidFacts();
    await ask("vexo", { os, model }, ({ islow }) => {
      this.isLowDevice = islow === 1;
    });
    await ask("data", { params_key: "configuration_params" }, ({ meeting_show_time }) => {
      this.meetingShowTime = orNone(asNumber)(meeting_show_time);
    });
  }
}

/** The requested settings are in the last text of the first list, as JSON. */
async function ask(module: string, profiles: object, take: (config: ValueMap) => void): Promise<void> {
  try {
    const answer = (await KVHTTP.post("/configs/httpQuery", { module, scope: "all", profiles })) as Value;
    const text = asText(asList(asList(asMap(answer).configs)[0]).at(-1));
    const config = asMap(JSON.parse(text));
    runInAction(() => take(config));
    KVLogger.logInfo(`response : ${text}`, tag);
  } catch (error) {
    KVLogger.logError(`error : ${error}`, tag);
  }
}
