import type { LanguageCode } from "../../core/Locale";
import { getLocale } from "../../core/texts/KVLocale";
import { SupportedLanguage } from "../../core/texts/SupportedLanguage";
import { OlvyDialog } from "../dialogs/OlvyDialog";
import styles from "./sheets.module.css";

/** Lets the user choose the app's language. `onChosen` runs after his choice, also of the language in use. */
export const KVChangeLanguageDialog = {
  showChangeLanguageDialog(onChosen?: () => void): void {
    const choose = (language: LanguageCode) => () => {
      SupportedLanguage.changeSupportedLanguage(language);
      sheet.remove();
      onChosen?.();
    };
    const sheet = OlvyDialog.show(
      () => (
        <div className={styles.sheet}>
          <button type="button" lang="zh" onClick={choose("zh")}>
            {getLocale("System_chinese_language")}
          </button>
          <button type="button" lang="en" onClick={choose("en")}>
            English
          </button>
          <button type="button" className={styles.cancel} onClick={() => sheet.remove()}>
            {getLocale("Cancel")}
          </button>
        </div>
      ),
      { gravity: "bottom", gravityAnimationEnable: true, label: getLocale("System_change_language") },
    );
  },
};
