/**
 * Lets calls be answered one after another. Addresses take turns, and so do the connections of each, so a script may open
 * any number of connections and gets no more of the processor.
 */
export class CallQueue {
  private readonly waiting = new Map<string, (() => void)[]>();
  private last = "";
  private isBusy = false;

  /** Resolves when it is the turn of a call from there. What it then waits for holds up nobody else. */
  turn(address: string): Promise<void> {
    return new Promise((begin) => {
      const line = this.waiting.get(address);
      if (line) line.push(begin);
      else this.waiting.set(address, [begin]);
      if (!this.isBusy) this.next();
    });
  }

  private readonly next = (): void => {
    // Whoever had the last turn stands behind those who have come since.
    const former = this.waiting.get(this.last) ?? [];
    this.waiting.delete(this.last);
    if (former.length > 0) this.waiting.set(this.last, former);

    const [first] = this.waiting;
    this.isBusy = first !== undefined;
    if (!first) return;
    const [address, line] = first;
    this.last = address;
    line.shift()?.();
    // What has come meanwhile is read first.
    setImmediate(this.next);
  };
}
