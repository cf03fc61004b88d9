import { KVLogger } from "../KVLogger";
import { KVLocaleEn, type LocalText, type TextKey } from "./KVLocaleEn";
import { KVLocaleManager } from "./KVLocaleManager";
import { KVLocaleZh } from "./KVLocaleZh";
import { type LanguageCode, type Locale, languageOf, supportedLocales } from "./Locale";

const tables: Record<LanguageCode, Record<TextKey, LocalText>> = { en: KVLocaleEn, zh: KVLocaleZh };

/** A locale with its texts. */
export class KVLocale {
  readonly languageCode: LanguageCode;
  private readonly texts: Record<TextKey, LocalText>;

  constructor(readonly locale: Locale) {
    this.languageCode = languageOf(locale);
    this.texts = tables[this.languageCode];
  }

  get isEn(): boolean {
    return this.languageCode === "en";
  }

  get isZh(): boolean {
    return this.languageCode === "zh";
  }

  /** The one in use. */
  static of(): KVLocale {
    return known[KVLocaleManager.localeManager.locale];
  }

  /** The text of a key in the language in use. Six texts take a parameter, the others ignore it. */
  static value(key: TextKey, parameter: string | number = ""): string {
    const text = KVLocale.of().texts[key];
    if (text === undefined) {
      KVLogger.logError(`需要支持多语言 key:${key}`);
      return "";
    }
    return typeof text === "string" ? text : text(parameter);
  }
}

/** The shorthand that views use. */
export const getLocale = KVLocale.value;

const known = Object.fromEntries(supportedLocales.map((locale) => [locale, new KVLocale(locale)])) as Record<
  Locale,
  KVLocale
>;
