import type { LanguageCode } from "../../core/Locale";
import { getLocale } from "../../core/texts/KVLocale";
import { SupportedLanguage } from "../../core/texts/SupportedLanguage";
import { showChoices } from "../dialogs/BottomSheet";

/** Lets the user choose the app's language. `onChosen` also runs if he chooses the current one. */
export const KVChangeLanguageDialog = {
  showChangeLanguageDialog(onChosen?: () => void): void {
    const choose = (language: LanguageCode) => () => {
      SupportedLanguage.changeSupportedLanguage(language);
      sheet.remove();
      onChosen?.();
    };
    const sheet = showChoices(getLocale("System_change_language"), [
      { words: getLocale("System_chinese_language"), lang: "zh", onTap: choose("zh") },
      { words: "English", lang: "en", onTap: choose("en") },
    ]);
  },
};
