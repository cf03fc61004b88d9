import { type Locale, supportedLocales } from "../Locale";
import { unawaited } from "../log/KVLogger";
import { LocalStorage } from "./LocalStorage";

/** The app's own settings, with their defaults. Writes need no await: the next read returns the new value. */
export class LocalDataManager {
  static readonly localDataManager = new LocalDataManager();

  /** Whether the user must still be asked for his privacy consent. */
  shouldShowPrivacyAlert(): Promise<boolean> {
    return LocalStorage.getBool("showPrivacyAlertKey", true);
  }

  setPrivacyAlertHadShown(): void {
    unawaited(LocalStorage.setBool("showPrivacyAlertKey", false), "LocalDataManager");
  }

  /** The language that the user chose, if he ever did. */
  async getCurrentLocale(): Promise<Locale | null> {
    const codes = await LocalStorage.getStringList("currentLocaleKey");
    return supportedLocales.find((locale) => locale === codes?.join("_")) ?? null;
  }

  setCurrentLocale(locale: Locale): void {
    unawaited(LocalStorage.setStringList("currentLocaleKey", locale.split("_")), "LocalDataManager");
  }

  /** From 0 to 10. */
  async getAIReductionLevel(): Promise<number> {
    return (await LocalStorage.getInt("select_ai_level_key")) ?? 9;
  }

  setAIReductionLevel(level: number): void {
    unawaited(LocalStorage.setInt("select_ai_level_key", level), "LocalDataManager");
  }

  isAiReductionSwitchOpen(): Promise<boolean> {
    return LocalStorage.getBool("switch_ai_audio_key", true);
  }

  setAIReductionSwitch(on: boolean): void {
    unawaited(LocalStorage.setBool("switch_ai_audio_key", on), "LocalDataManager");
  }

  getBeautyOff(): Promise<boolean> {
    return LocalStorage.getBool("key_beauty_off", false);
  }

  setBeautyOff(off: boolean): void {
    unawaited(LocalStorage.setBool("key_beauty_off", off), "LocalDataManager");
  }

  getMirrorOff(): Promise<boolean> {
    return LocalStorage.getBool("key_mirror_off", false);
  }

  setMirrorOff(off: boolean): void {
    unawaited(LocalStorage.setBool("key_mirror_off", off), "LocalDataManager");
  }
}
