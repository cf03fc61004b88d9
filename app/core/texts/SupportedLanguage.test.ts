import { expect, test, vi } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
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

test("the user's choice is kept, overrides the device's language, and is passed to the phone", async () => {
  const host = recordingHost();
  connectHost(host);
  vi.stubGlobal("navigator", { languages: ["zh-HK"] });
  await SupportedLanguage.load();
  expect(SupportedLanguage.getLanguageName()).toBe("中文");
  SupportedLanguage.changeLanguage();
  expect(SupportedLanguage.getLanguageName()).toBe("English");
  await SupportedLanguage.load();
  expect(KVLocale.of().locale).toBe("en_US");
  SupportedLanguage.changeSupportedLanguage("zh");
  expect(await LocalStorage.getStringList("currentLocaleKey")).toEqual(["zh", "CN"]);
  await host.settle();
  const told = host.calls.filter(({ method }) => method === "initLocale").map(({ args }) => args);
  expect(told).toEqual([{ languageCode: "en" }, { languageCode: "zh" }]);
});
