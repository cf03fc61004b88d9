/** The first locale of a language is also used for countries that are not listed. */
export const supportedLocales = ["en_US", "zh_CN", "zh_HK", "zh_TW"] as const;

export type Locale = (typeof supportedLocales)[number];
export type LanguageCode = "en" | "zh";

export function languageOf(locale: Locale): LanguageCode {
  return locale === "en_US" ? "en" : "zh";
}
