import { bridge } from "../wire/bridge";
import { asText, noneIfFailed } from "../wire/readers";

const fact = (method: string) => ({ method, reply: noneIfFailed(asText) });

/** Facts about the phone. They are not cached, because some change. */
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
