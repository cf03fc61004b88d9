import { DeepLinkBloc } from "../../bridges/DeepLinkBloc";
import { type LanguageCode, type Locale, languageOf, supportedLocales } from "../Locale";
import { KVLogger, unawaited } from "../log/KVLogger";
import { LocalDataManager } from "../preferences/LocalDataManager";
import { KVLocale } from "./KVLocale";
import { KVLocaleManager } from "./KVLocaleManager";

const settings = LocalDataManager.localDataManager;

/** The languages that the user can choose from, and his choice. */
export const SupportedLanguage = {
  /** Uses the user's last choice, else the device's language. Must run before the first text is drawn. */
  async load(): Promise<void> {
    const chosen = await settings.getCurrentLocale();
    const locale = chosen ?? deviceLocale(navigator.languages);
    KVLogger.logInfo(`LocalizationInitDelegate load ${chosen ? "currentLocale" : "locale"}: ${locale} `);
    KVLocaleManager.localeManager.setLocale(locale);
  },

  getLanguageName: () => (KVLocale.of().isEn ? "English" : "中文"),

  changeSupportedLanguage(languageCode: LanguageCode): void {
    choose(firstOf(languageCode) as Locale);
  },

  /** Switches to the other language. */
  changeLanguage(): void {
    SupportedLanguage.changeSupportedLanguage(KVLocale.of().isEn ? "zh" : "en");
  },
};

function choose(locale: Locale): void {
  settings.setCurrentLocale(locale);
  KVLocaleManager.localeManager.setLocale(locale);
  unawaited(DeepLinkBloc.initLocale({ languageCode: languageOf(locale) }), "SupportedLanguage");
}

/** The first of the device's languages, such as "zh-TW" or "fr", that the app supports; English if there is none. */
function deviceLocale(languages: readonly string[]): Locale {
  for (const language of languages) {
    const same = supportedLocales.find((locale) => locale === language.replace("-", "_"));
    const spoken = same ?? firstOf(language.slice(0, 2));
    if (spoken) return spoken;
  }
  return "en_US";
}

function firstOf(languageCode: string): Locale | undefined {
  return supportedLocales.find((locale) => languageOf(locale) === languageCode);
}
