/** Gives each key so many at once, and then so many a minute. What comes sooner gets none. */
export class Limit {
  /** Until when what was given counts, in milliseconds of a clock that nobody sets. */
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
    const hadOne = this.hasLeft(key);
    if (hadOne) this.count(key);
    return hadOne;
  }

  hasLeft(key: string): boolean {
    return this.wait(key) === 0;
  }

  /** Whole milliseconds until there is one left: the sums of many pauses are off by a tiny fraction. */
  wait(key: string): number {
    const busy = (this.busyUntil.get(key) ?? 0) - performance.now();
    return Math.max(0, Math.floor(busy - (this.atOnce - 1) * this.pause));
  }

  /** For what shows only afterwards whether it counts, and how much. It may be more than was left. */
  count(key: string, amount = 1): void {
    const now = performance.now();
    this.forgetOver(now);
    this.keep(key, Math.max(now, this.busyUntil.get(key) ?? 0) + amount * this.pause);
  }

  /** For whoever took one and turned out to need none. */
  giveBack(key: string): void {
    this.keep(key, (this.busyUntil.get(key) ?? 0) - this.pause);
  }

  /** Keys stand in the order in which they were last used. */
  private keep(key: string, until: number): void {
    this.busyUntil.delete(key);
    if (until > performance.now()) this.busyUntil.set(key, until);
  }

  private forgetOver(now: number): void {
    for (const [key, until] of this.busyUntil) {
      if (until > now) return;
      this.busyUntil.delete(key);
    }
  }
}
