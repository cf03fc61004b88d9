/** A rate limit: each key gets so many at once, and then so many a minute. */
export class Limit {
  /** When each key has its full allowance again, by `performance.now()`. */
  private readonly busyUntil = new Map<string, number>();
  private readonly pause: number;

  constructor(
    private readonly atOnce: number,
    aMinute: number,
  ) {
    this.pause = 60_000 / aMinute;
  }

  /** Takes one, if there is one left. Returns whether there was. */
  take(key: string): boolean {
    const hadOne = this.hasLeft(key);
    if (hadOne) this.count(key);
    return hadOne;
  }

  hasLeft(key: string): boolean {
    return this.wait(key) === 0;
  }

  /** The time until there is one left. In whole milliseconds, since sums of many pauses have tiny rounding errors. */
  wait(key: string): number {
    const busy = (this.busyUntil.get(key) ?? 0) - performance.now();
    return Math.max(0, Math.floor(busy - (this.atOnce - 1) * this.pause));
  }

  /** Takes an amount that is known only afterwards. It may be more than was left. */
  count(key: string, amount = 1): void {
    const now = performance.now();
    this.forgetOver(now);
    this.keep(key, Math.max(now, this.busyUntil.get(key) ?? 0) + amount * this.pause);
  }

  /** Gives back one that was taken but does not count. */
  giveBack(key: string): void {
    this.keep(key, (this.busyUntil.get(key) ?? 0) - this.pause);
  }

  /** Keeps the keys in the order of their last use. */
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
