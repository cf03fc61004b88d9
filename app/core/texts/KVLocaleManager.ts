import { makeAutoObservable } from "mobx";
import type { Locale } from "../Locale";

/** The current locale. Every text lookup reads it, so views redraw when it changes. */
export class KVLocaleManager {
  static readonly localeManager = new KVLocaleManager();

  locale: Locale = "zh_CN";

  constructor() {
    makeAutoObservable(this, {}, { name: "KVLocaleManagerbase", deep: false });
  }

  setLocale(locale: Locale): void {
    this.locale = locale;
  }
}
