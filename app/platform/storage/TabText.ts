import { profile } from "../address";

/** A text that survives a reload of this tab. Phones reload a tab after the user was in another app. */
export class TabText {
  private readonly key: string;
  private current: string;

  constructor(name: string) {
    this.key = `${profile} ${name}`;
    this.current = this.read();
  }

  get text(): string {
    return this.current;
  }

  set text(text: string) {
    this.current = text;
    try {
      if (text) sessionStorage.setItem(this.key, text);
      else sessionStorage.removeItem(this.key);
    } catch {
      // Without storage, the text lasts until the page closes.
    }
  }

  private read(): string {
    try {
      return sessionStorage.getItem(this.key) ?? "";
    } catch {
      return "";
    }
  }
}
