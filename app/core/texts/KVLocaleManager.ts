import { makeAutoObservable } from "mobx";
import type { Locale } from "../Locale";

/** Keeps the locale in use. Every text is looked up through it, so a view that shows one redraws when it changes. */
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
