import { action, makeObservable, observable } from "mobx";
import type { Locale } from "../Locale";

/** Keeps the locale in use. Every text is looked up through it, so a view that shows one redraws when it changes. */
export class KVLocaleManager {
  static readonly localeManager = new KVLocaleManager();

  locale: Locale = "zh_CN";

  constructor() {
    makeObservable(this, { locale: observable, setLocale: action }, { name: "KVLocaleManagerbase" });
  }

  setLocale(locale: Locale): void {
    this.locale = locale;
  }
}
