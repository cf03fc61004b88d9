import { expect, test, vi } from "vitest";
import { KVLogger } from "../log/KVLogger";
import { LocalDataManager } from "./LocalDataManager";
import { LocalStorage } from "./LocalStorage";

const settings = LocalDataManager.localDataManager;

test("a fresh installation has its defaults", async () => {
  expect(await settings.shouldShowPrivacyAlert()).toBe(true);
  expect(await settings.getCurrentLocale()).toBeNull();
  expect(await settings.getAIReductionLevel()).toBe(9);
  expect(await settings.isAiReductionSwitchOpen()).toBe(true);
  expect(await settings.getBeautyOff()).toBe(false);
  expect(await settings.getMirrorOff()).toBe(false);
});

test("a read returns the value that was just set", async () => {
  settings.setCurrentLocale("zh_CN");
  settings.setPrivacyAlertHadShown();
  expect(await settings.getCurrentLocale()).toBe("zh_CN");
  expect(await settings.shouldShowPrivacyAlert()).toBe(false);
  expect(await LocalStorage.getStringList("currentLocaleKey")).toEqual(["zh", "CN"]);
});

test.each([[["zh"]], [["zh", "CN", "x"]], [["fr", "FR"]]])("the stored language %j is ignored", async (codes) => {
  await LocalStorage.setStringList("currentLocaleKey", codes);
  expect(await settings.getCurrentLocale()).toBeNull();
});

test("a value of the wrong type counts as missing and is logged", async () => {
  const log = vi.spyOn(KVLogger, "logError");
  await LocalStorage.set("select_ai_level_key", "high");
  expect(await settings.getAIReductionLevel()).toBe(9);
  expect(log).toHaveBeenCalledOnce();
});
