import { bridge } from "../wire/bridge";
import { asText, noneIfFailed } from "../wire/readers";

const fact = (method: string) => ({ method, reply: noneIfFailed(asText) });

/** What the phone tells of itself. Each is asked anew, since some change. */
export const Portixdevicemodel = bridge(
  { channel: "portixdevicemodel" },
  {
    appVersion: fact("getAppVersion"),
    phoneType: fact("getPhoneType"),
    systemVersion: fact("getSystemVersion"),
    guid: fact("getGuid"),
    marketChannel: fact("getMarketChannel"),
    networkState: fact("getNetworkState"),
    serviceProvider: fact("getServiceProvider"),
    modelName: fact("getModelName"),
  },
);
