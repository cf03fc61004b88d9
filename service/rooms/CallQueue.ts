/**
 * Lets calls be answered one after another. Addresses take turns, and so do the connections of each, so a script may open
 * any number of connections and gets no more of the processor.
 */
export class CallQueue {
  private readonly waiting = new Map<string, (() => void)[]>();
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
    const [first] = this.waiting;
    this.isBusy = first !== undefined;
    if (!first) return;
    const [address, line] = first;
    line.shift()?.();
    // To the end, behind the other addresses.
    this.waiting.delete(address);
    if (line.length > 0) this.waiting.set(address, line);
    // What has come meanwhile is read first.
    setImmediate(this.next);
  };
}
