import { PortixTallyo } from "../../bridges/PortixTallyo";
import { packageFacts } from "../../platform/device/packageFacts";
import { KVConfig } from "../KVConfig";

let deviceID: string | undefined;

export const TallyoInit = {
  /** Starts the analytics. `from` is the channel that the app was installed from. */
  initTallyo: (from: string) =>
    PortixTallyo.initTallyo({
      // The key is a secret that only the service knows.
      tallyoAppKey: "",
      appid: KVConfig.getAppID(),
      from,
      appVersion: packageFacts.version,
      aboardCode: 1,
      isConnectedToTest: false,
      testUrl: "",
      testServerIP: "",
    }),

  /** This device's id, as the analytics know it. */
  async deviceID(): Promise<string> {
    deviceID ??= await PortixTallyo.getTDID();
    return deviceID;
  },
};
