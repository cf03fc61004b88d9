import { type Log, runAlone } from "./log";

/** Runs functions later. All timers end with the service. */
export class Timers {
  private readonly running = new Set<NodeJS.Timeout>();

  constructor(private readonly log: Log) {}

  /** Returns a function that cancels the timer. */
  after(seconds: number, run: () => void): () => void {
    const timer = setTimeout(() => {
      this.running.delete(timer);
      runAlone(this.log, run);
    }, seconds * 1000);
    this.running.add(timer);
    return () => {
      clearTimeout(timer);
      this.running.delete(timer);
    };
  }

  stop(): void {
    for (const timer of this.running) clearTimeout(timer);
  }
}
