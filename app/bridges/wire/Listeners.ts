import { throwLater } from "../../platform/throwLater";

/** What a listener's method hears. */
export type Heard<L, Event extends keyof L> = Parameters<Extract<L[Event], (...args: never) => unknown>>;

/**
 * Whoever wants to hear of some events, in the order signed up. One who signs up or leaves while an event goes round
 * counts from the next one, and one who fails keeps it from nobody else.
 */
export class Listeners<L extends object> {
  /** Replaced at each change, never changed: whoever goes through it keeps the old one. */
  private all: readonly L[] = [];

  get size(): number {
    return this.all.length;
  }

  has(listener: L): boolean {
    return this.all.includes(listener);
  }

  /** Signing up twice means hearing everything twice. */
  add(listener: L): void {
    this.all = [...this.all, listener];
  }

  remove(listener: L): void {
    const at = this.all.indexOf(listener);
    if (at >= 0) this.all = this.all.toSpliced(at, 1);
  }

  tell<Event extends keyof L>(event: Event, ...args: Heard<L, Event>): void {
    for (const listener of this.all) {
      try {
        (listener[event] as ((...args: Heard<L, Event>) => void) | undefined)?.call(listener, ...args);
      } catch (error) {
        throwLater(error);
      }
    }
  }
}
