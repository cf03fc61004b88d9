import { iosFacts } from "../../platform/device/deviceFacts";
import { isIOS } from "../../platform/device/platformKind";

/** Versions whose screen recorder fails. */
const iOSReplayKitBlackList = ["12.1.4", "12.1.2", "13.0"];

/** Whether this is iOS of that major version or a later one. */
export function isAboveIOS(version: number): boolean {
  return isIOS() && Number.parseInt(iosFacts().systemVersion, 10) >= version;
}

/** Whether this iOS version can share its screen. */
export function isIOSScreenShared(): boolean {
  return isAboveIOS(12) && !iOSReplayKitBlackList.includes(iosFacts().systemVersion);
}
