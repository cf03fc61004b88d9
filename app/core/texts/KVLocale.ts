import { type LanguageCode, type Locale, languageOf } from "../Locale";
import { KVLogger } from "../log/KVLogger";
import { KVLocaleEn, type LocalText, type TextKey } from "./KVLocaleEn";
import { KVLocaleManager } from "./KVLocaleManager";
import { KVLocaleZh } from "./KVLocaleZh";

/** Some texts need a parameter, the others ignore it. */
type ParameterOf<Key extends TextKey> = (typeof KVLocaleEn)[Key] extends (parameter: string) => string
  ? [parameter: string | number]
  : [parameter?: string | number];

/** The language in use. */
export class KVLocale {
  constructor(readonly locale: Locale) {}

  static of(): KVLocale {
    return new KVLocale(KVLocaleManager.localeManager.locale);
  }

  get languageCode(): LanguageCode {
    return languageOf(this.locale);
  }

  get isEn(): boolean {
    return this.languageCode === "en";
  }

  get isZh(): boolean {
    return this.languageCode === "zh";
  }

  /** The text of a key in the language in use. */
  static value<Key extends TextKey>(key: Key, ...[parameter = ""]: ParameterOf<Key>): string {
    const texts: Record<TextKey, LocalText> = KVLocale.of().isEn ? KVLocaleEn : KVLocaleZh;
    const text = texts[key];
    if (text === undefined) {
      KVLogger.logError(`需要支持多语言 key:${key}`);
      return "";
    }
    return typeof text === "string" ? text : text(parameter);
  }
}

/** The shorthand that views use. */
export const getLocale = KVLocale.value;
