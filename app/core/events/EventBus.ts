type Kind<Event> = new (...args: never[]) => Event;
type Listener = { kind: Kind<object>; heard: (event: never) => void };

/** Carries events from anybody to whoever listens for their class at that moment. */
export class EventBus {
  private listeners: readonly Listener[] = [];

  /** Listeners run after the caller's own code, each by itself: an error of one does not keep the next from hearing. */
  fire(event: object): void {
    for (const listener of this.listeners) {
      if (!(event instanceof listener.kind)) continue;
      queueMicrotask(() => {
        if (this.listeners.includes(listener)) listener.heard(event as never);
      });
    }
  }

  /** The answer ends the listening. */
  on<Event extends object>(kind: Kind<Event>, heard: (event: Event) => void): () => void {
    const listener: Listener = { kind, heard };
    this.listeners = [...this.listeners, listener];
    return () => {
      this.listeners = this.listeners.filter((other) => other !== listener);
    };
  }
}
