import { throwLater } from "../../platform/throwLater";

/** The arguments of a listener's method. */
export type Heard<L, Event extends keyof L> = Parameters<Extract<L[Event], (...args: never) => unknown>>;

/**
 * Calls its listeners in the order in which they were added. Adding or removing one during an event counts from the
 * next event, and one that throws does not stop the others.
 */
export class Listeners<L extends object> {
  /** Replaced, never changed, so that a running loop keeps the old list. */
  private all: readonly L[] = [];

  get size(): number {
    return this.all.length;
  }

  has(listener: L): boolean {
    return this.all.includes(listener);
  }

  /** A listener that is added twice hears everything twice. */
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
