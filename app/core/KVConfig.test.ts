import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KVConfig } from "./KVConfig";
import { LocalStorage } from "./preferences/LocalStorage";
import { KVLocaleManager } from "./texts/KVLocaleManager";

beforeEach(() => {
  KVConfig.isTestEnvi = true;
});

afterEach(async () => {
  KVConfig.isTestEnvi = false;
  await LocalStorage.remove("Kestova.Test.Envi");
  vi.unstubAllGlobals();
});

const facts = () => [KVConfig.getAppName(), KVConfig.getVersion(), KVConfig.crashAppID(), KVConfig.getSonariSceneId()];
const testing = ["Kestova_Test", "1.0.0-dev", "kestova-android-snapshot", 1054];
const production = ["Kestova", "1.0.0", "kestova-android", 1052];

test("the test environment needs a build that allows it and a device that has not switched it off", async () => {
  await KVConfig.initConfig();
  expect(facts()).toEqual(testing);
  KVConfig.isTestEnvi = false;
  expect(facts()).toEqual(production);
  KVConfig.isTestEnvi = true;
  await LocalStorage.setBool("Kestova.Test.Envi", false);
  await KVConfig.initConfig();
  expect(facts()).toEqual(production);
});

test("addresses of the site contain the language", () => {
  vi.stubGlobal("document", { querySelector: () => ({ content: "https://site.example" }) });
  KVLocaleManager.localeManager.setLocale("zh_TW");
  expect(KVConfig.getKestovaLicenceUrl()).toMatch(/^https:\/\/site\.example\/licence\?lang=zh_CN&time=\d+$/);
  KVLocaleManager.localeManager.setLocale("en_US");
  expect(KVConfig.languageParam("")).toBe("lang=en_US");
});
