import { throwLater } from "../throwLater";

/**
 * Runs each step in a task of its own, in order, so code that awaits the result of one step runs before the next step.
 * A message port starts the tasks, because browsers slow down timers in hidden pages.
 */
export class TaskQueue {
  private readonly steps: (() => void)[] = [];
  private readonly ports = new MessageChannel();

  constructor() {
    this.ports.port1.onmessage = () => this.steps.shift()?.();
    // In Node an open port would keep the process alive.
    (this.ports.port1 as { unref?: () => void }).unref?.();
  }

  add(step: () => unknown, onError: (error: unknown) => void = throwLater): void {
    this.steps.push(() => {
      try {
        step();
      } catch (error) {
        onError(error);
      }
    });
    this.ports.port2.postMessage(null);
  }

  async idle(): Promise<void> {
    await new Promise<void>((resolve) => this.add(resolve));
    if (this.steps.length > 0) await this.idle();
  }
}
