import { KVLogger } from "../KVLogger";
import { type Locale, supportedLocales } from "../texts/Locale";
import { LocalStorage } from "./LocalStorage";

/** The app's own settings, with their defaults. Nobody waits for a write: the next read gives the new value anyway. */
export class LocalDataManager {
  static readonly localDataManager = new LocalDataManager();

  /** Whether the privacy consent is still to be asked for. */
  shouldShowPrivacyAlert(): Promise<boolean> {
    return LocalStorage.getBool("showPrivacyAlertKey", true);
  }

  setPrivacyAlertHadShown(): void {
    written(LocalStorage.setBool("showPrivacyAlertKey", false));
  }

  /** The language that the user chose, if he ever did. */
  async getCurrentLocale(): Promise<Locale | null> {
    const codes = await LocalStorage.getStringList("currentLocaleKey");
    return supportedLocales.find((locale) => locale === codes?.join("_")) ?? null;
  }

  setCurrentLocale(locale: Locale): void {
    written(LocalStorage.setStringList("currentLocaleKey", locale.split("_")));
  }

  /** From 0 to 10. */
  async getAIReductionLevel(): Promise<number> {
    return (await LocalStorage.getInt("select_ai_level_key")) ?? 9;
  }

  setAIReductionLevel(level: number): void {
    written(LocalStorage.setInt("select_ai_level_key", level));
  }

  isAiReductionSwitchOpen(): Promise<boolean> {
    return LocalStorage.getBool("switch_ai_audio_key", true);
  }

  setAIReductionSwitch(on: boolean): void {
    written(LocalStorage.setBool("switch_ai_audio_key", on));
  }

  getBeautyOff(): Promise<boolean> {
    return LocalStorage.getBool("key_beauty_off", false);
  }

  setBeautyOff(off: boolean): void {
    written(LocalStorage.setBool("key_beauty_off", off));
  }

  getMirrorOff(): Promise<boolean> {
    return LocalStorage.getBool("key_mirror_off", false);
  }

  setMirrorOff(off: boolean): void {
    written(LocalStorage.setBool("key_mirror_off", off));
  }
}

function written(write: Promise<unknown>): void {
  write.catch((error) => KVLogger.logError(`A setting was not stored: ${error}`, "LocalDataManager"));
}
