import { PlatformError } from "../../app/platform/channels/Host";
import { connectivity } from "../../app/platform/device/connectivity";
import { androidFacts, iosFacts } from "../../app/platform/device/deviceFacts";
import { packageFacts } from "../../app/platform/device/packageFacts";
import { isIOS } from "../../app/platform/device/platformKind";
import type { ChannelSide } from "../ChannelSide";
import { deviceId } from "../deviceId";
import type { Logger } from "./Logger";
import { marketChannel } from "./marketChannel";

/** "portixdevicemodel": the device facts in a feedback. */
export const deviceModel: ChannelSide = {
  getAppVersion: () => packageFacts.version,
  getPhoneType: () => (isIOS() ? "iOS" : "Android"),
  getSystemVersion: async () => (isIOS() ? iosFacts().systemVersion : String((await androidFacts()).sdkLevel)),
  getGuid: deviceId,
  getMarketChannel: marketChannel,
  getNetworkState: () => connectivity.now(),
  getServiceProvider: () => "",
  getModelName: async () => (isIOS() ? iosFacts() : await androidFacts()).model,
};

/** "portixtallyo": reports are dropped here, since no service counts them. Other code uses the device id. */
export const analytics: ChannelSide = {
  initTallyo: () => null,
  updateUid: () => null,
  reportTimesEvent: () => null,
  reportMetrics: () => null,
  getDeviceID: deviceId,
};

/** "portix_crash": writes the app and the device to the log, which users send after a crash. */
export function crashReporter(logger: Logger): ChannelSide {
  return {
    init: (facts) => logger.add("I", { tag: "device", msg: `${JSON.stringify(facts)} ${navigator.userAgent}` }),
  };
}

/** In milliseconds. */
const longestUpload = 120_000;

/** "portixblobix": pictures that others see. */
export const pictureStore: ChannelSide = {
  getPlatformVersion: () => /(Firefox|Edg|Chrome|Version)\/[\d.]+/.exec(navigator.userAgent)?.[0] ?? "",

  async uploadImage({ kUploadImageData, kUploadImageFileName, kUploadImageToken, kUploadImageBucket }) {
    const path = [kUploadImageBucket, kUploadImageFileName].map((part) => encodeURIComponent(String(part))).join("/");
    const response = await fetch(`/upload/${path}`, {
      method: "PUT",
      headers: { Authorization: String(kUploadImageToken) },
      body: kUploadImageData as Uint8Array<ArrayBuffer>,
      signal: AbortSignal.timeout(longestUpload),
    }).catch(() => undefined);
    const address = response?.ok ? await response.text().catch(() => "") : "";
    if (!address)
      throw new PlatformError("upload", `The picture was not taken: ${response?.status ?? "no connection"}`);
    return address;
  },
};
