import { makeAutoObservable } from "mobx";

const seconds = 60;

/** The time after which another code may be asked for. */
export class Countdown {
  /** In seconds; 0 when none is under way. */
  left = 0;
  /** Whether one has ended: from then on the user asks for yet another code. */
  hasRun = false;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "Countdown", deep: false });
  }

  start(): void {
    this.stop();
    // By the clock: phones stop a page's timers while their user reads the message with the code.
    const end = Date.now() + seconds * 1000;
    this.left = seconds;
    this.timer = setInterval(() => this.show(Math.ceil((end - Date.now()) / 1000)), 1000);
  }

  stop(): void {
    clearInterval(this.timer);
  }

  private show(left: number): void {
    this.left = Math.max(0, left);
    if (left > 0) return;
    this.hasRun = true;
    this.stop();
  }
}
