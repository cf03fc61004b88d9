/** Tracks which numbers of a session's notifies have arrived. */
export class HeardNumbers {
  /** All numbers up to this one have arrived. */
  private through = 0;
  private readonly ahead = new Set<number>();

  get firstMissing(): number {
    return this.through + 1;
  }

  get newest(): number {
    return Math.max(this.through, ...this.ahead);
  }

  add(sequence: number): void {
    if (sequence > this.through) this.ahead.add(sequence);
    this.close();
  }

  /** The service has sent all notifies up to this number. */
  addUpTo(sequence: number): void {
    this.through = Math.max(this.through, sequence);
    this.close();
  }

  private close(): void {
    while (this.ahead.delete(this.through + 1)) this.through += 1;
    for (const sequence of this.ahead) if (sequence <= this.through) this.ahead.delete(sequence);
  }
}
