import { androidFacts, iosFacts } from "../../platform/device/deviceFacts";
import { packageFacts } from "../../platform/device/packageFacts";
import { isIOS } from "../../platform/device/platformKind";
import { KVConfig } from "../KVConfig";
import { KVLogger } from "../log/KVLogger";

const kTag = "AppEnv";

export const KVDeviceInfo = {
  /** Model and system, such as "MI 8 android 27" or "iOS14.2". The server gets it with each request. */
  deviceName: undefined as string | undefined,

  async init(): Promise<void> {
    KVLogger.logInfo(`appInfo:${KVConfig.getVersion()}, build:${packageFacts.buildNumber}`, kTag);
    if (isIOS()) {
      const { systemName, systemVersion, model, name } = iosFacts();
      KVDeviceInfo.deviceName = systemName + systemVersion;
      KVLogger.logInfo(`device Info： ${model},${KVDeviceInfo.deviceName}, ${name}`, kTag);
    } else {
      const { model, sdkLevel } = await androidFacts();
      KVDeviceInfo.deviceName = `${model} android ${sdkLevel}`;
      KVLogger.logInfo(`device Info： ${KVDeviceInfo.deviceName}`, kTag);
    }
  },
};
