import { expect, test, vi } from "vitest";
import { isAboveIOS, isIOSScreenShared } from "./iOSVersion";
import { KVDeviceInfo } from "./KVDeviceInfo";

const iPhone = (version: string) => `Mozilla/5.0 (iPhone; CPU iPhone OS ${version} like Mac OS X) AppleWebKit/605.1.15`;

test.each([
  ["Mozilla/5.0 (Linux; Android 8.1; MI 8 Build/OPM1) AppleWebKit/537.36", "MI 8 android 26"],
  [iPhone("14_2"), "iOS14.2"],
])("the server knows the device %s as %s", async (userAgent, name) => {
  vi.stubGlobal("navigator", { userAgent });
  await KVDeviceInfo.init();
  expect(KVDeviceInfo.deviceName).toBe(name);
});

test.each([
  [iPhone("12_0"), true, true],
  [iPhone("12_1_4"), true, false],
  [iPhone("11_4"), false, false],
  ["Mozilla/5.0 (Linux; Android 14; K) AppleWebKit/537.36", false, false],
])("%s has iOS 12: %s, and shares its screen: %s", (userAgent, above, shared) => {
  vi.stubGlobal("navigator", { userAgent });
  expect([isAboveIOS(12), isIOSScreenShared()]).toEqual([above, shared]);
});
