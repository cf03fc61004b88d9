/** Gives each key so many at once, and then so many a minute. What comes sooner gets none. */
export class Limit {
  /** Until when the last one given counts, in milliseconds. */
  private readonly busyUntil = new Map<string, number>();
  private readonly pause: number;

  constructor(
    private readonly atOnce: number,
    aMinute: number,
  ) {
    this.pause = 60_000 / aMinute;
  }

  /** Whether there was one left. It is taken. */
  take(key: string): boolean {
    const now = Date.now();
    this.forgetOver(now);
    const begins = Math.max(now, this.busyUntil.get(key) ?? 0);
    if (begins > now + (this.atOnce - 1) * this.pause) return false;
    this.keep(key, begins + this.pause);
    return true;
  }

  /** For whoever took one and turned out to need none. */
  giveBack(key: string): void {
    this.keep(key, (this.busyUntil.get(key) ?? 0) - this.pause);
  }

  /** Keys stand in the order in which they were last used. */
  private keep(key: string, until: number): void {
    this.busyUntil.delete(key);
    if (until > Date.now()) this.busyUntil.set(key, until);
  }

  private forgetOver(now: number): void {
    for (const [key, until] of this.busyUntil) {
      if (until > now) return;
      this.busyUntil.delete(key);
    }
  }
}
