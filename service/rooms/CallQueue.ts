/**
 * Lets calls be answered one after another, and long rows of frames be sent piece by piece in between. Addresses take
 * turns, and so do the connections of each address, so a script gets no more processor time by opening more connections.
 */
export class CallQueue {
  private readonly waiting = new Map<string, (() => void)[]>();
  private last = "";
  private isBusy = false;

  /** Resolves when it is the turn of a call from this address. If the call has to wait later, it blocks no others. */
  turn(address: string): Promise<void> {
    return new Promise((begin) => {
      const line = this.waiting.get(address);
      if (line) line.push(begin);
      else this.waiting.set(address, [begin]);
      if (!this.isBusy) this.next();
    });
  }

  private readonly next = (): void => {
    // The address that had the last turn goes to the end of the queue.
    const former = this.waiting.get(this.last) ?? [];
    this.waiting.delete(this.last);
    if (former.length > 0) this.waiting.set(this.last, former);

    const [first] = this.waiting;
    this.isBusy = first !== undefined;
    if (!first) return;
    const [address, line] = first;
    this.last = address;
    line.shift()?.();
    // First reads what has arrived meanwhile.
    setImmediate(this.next);
  };
}
