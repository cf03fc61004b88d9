import { makeAutoObservable } from "mobx";

/** Ignores the second tap on a button while the work of the first is still running. */
export class OneAtATime {
  isBusy = false;

  constructor() {
    makeAutoObservable(this, {}, { name: "OneAtATime", deep: false });
  }

  /** Resolves to undefined if other work is still running. */
  async run<T>(work: () => Promise<T>): Promise<T | undefined> {
    if (this.isBusy) return undefined;
    this.setBusy(true);
    try {
      return await work();
    } finally {
      this.setBusy(false);
    }
  }

  private setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
  }
}
