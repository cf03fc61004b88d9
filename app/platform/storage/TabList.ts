import { profile } from "../address";

/**
 * Texts that survive a reload of this tab. Each is stored on its own, so adding one costs the same however many there
 * are.
 */
export class TabList {
  private readonly prefix: string;
  private count = 0;
  private earlier: string[] = [];

  constructor(name: string) {
    this.prefix = `${profile} ${name} `;
    try {
      for (let text = this.read(); text !== null; text = this.read()) {
        this.earlier.push(text);
        this.count += 1;
      }
    } catch {
      // Without storage, there is nothing to survive.
    }
  }

  /** The texts from before the reload. Returned only once, and no longer stored. */
  takeEarlier(): string[] {
    const { earlier } = this;
    this.earlier = [];
    this.clear();
    return earlier;
  }

  add(text: string): void {
    try {
      sessionStorage.setItem(this.prefix + this.count, text);
      this.count += 1;
    } catch {
      // The storage is full or forbidden. Shorter texts may still fit.
    }
  }

  /** Deletes the stored texts. The earlier ones can still be taken. */
  clear(): void {
    for (; this.count > 0; this.count -= 1) sessionStorage.removeItem(this.prefix + (this.count - 1));
  }

  private read(): string | null {
    return sessionStorage.getItem(this.prefix + this.count);
  }
}
