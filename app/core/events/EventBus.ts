type Kind<Event> = new (...args: never[]) => Event;
type Listener = { kind: Kind<object>; heard: (event: never) => void };

/** Passes each event to the current listeners for its class. */
export class EventBus {
  private listeners: readonly Listener[] = [];

  /** Listeners run after the caller's code, each in its own microtask, so an error in one does not stop the others. */
  fire(event: object): void {
    for (const listener of this.listeners) {
      if (!(event instanceof listener.kind)) continue;
      queueMicrotask(() => {
        if (this.listeners.includes(listener)) listener.heard(event as never);
      });
    }
  }

  /** Returns a function that removes the listener. */
  on<Event extends object>(kind: Kind<Event>, heard: (event: Event) => void): () => void {
    const listener: Listener = { kind, heard };
    this.listeners = [...this.listeners, listener];
    return () => {
      this.listeners = this.listeners.filter((other) => other !== listener);
    };
  }
}
