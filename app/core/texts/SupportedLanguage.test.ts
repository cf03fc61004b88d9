import { expect, test, vi } from "vitest";
import { LocalStorage } from "../preferences/LocalStorage";
import { KVLocale } from "./KVLocale";
import { SupportedLanguage } from "./SupportedLanguage";

test.each([
  [["fr-FR"], "en_US"],
  [["zh-SG"], "zh_CN"],
  [["zh-TW", "en-US"], "zh_TW"],
  [["fr-FR", "zh-Hant-HK"], "zh_CN"],
  [["en-GB", "zh-CN"], "en_US"],
])("a device that prefers %j starts in %s", async (languages, locale) => {
  vi.stubGlobal("navigator", { languages });
  await SupportedLanguage.load();
  expect(KVLocale.of().locale).toBe(locale);
});

test("the user's choice outlives the start and wins over the device", async () => {
  vi.stubGlobal("navigator", { languages: ["zh-HK"] });
  await SupportedLanguage.load();
  expect(SupportedLanguage.getLanguageName()).toBe("中文");
  SupportedLanguage.changeLanguage();
  expect(SupportedLanguage.getLanguageName()).toBe("English");
  await SupportedLanguage.load();
  expect(KVLocale.of().locale).toBe("en_US");
  SupportedLanguage.changeSupportedLanguage("zh");
  expect(await LocalStorage.getStringList("currentLocaleKey")).toEqual(["zh", "CN"]);
});
