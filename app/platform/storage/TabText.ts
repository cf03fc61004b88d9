import { profile } from "../address";

/** A text that this tab keeps when it loads anew. Phones do that to a tab whose user has looked into another app. */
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
      // Where the browser keeps nothing, it lasts until the page closes.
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
