/** Which numbers of a session's notifies have come. */
export class HeardNumbers {
  /** Everything up to here has come. */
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

  /** The service has told everything up to there. */
  addUpTo(sequence: number): void {
    this.through = Math.max(this.through, sequence);
    this.close();
  }

  private close(): void {
    while (this.ahead.delete(this.through + 1)) this.through += 1;
    for (const sequence of this.ahead) if (sequence <= this.through) this.ahead.delete(sequence);
  }
}
