import { makeAutoObservable } from "mobx";

const seconds = 60;

/** The time until the user can request another code. */
export class Countdown {
  /** In seconds; 0 if no countdown is running. */
  left = 0;
  /** Whether a countdown has ended before, so the button says "resend". */
  hasRun = false;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "Countdown", deep: false });
  }

  start(): void {
    this.stop();
    // Uses the clock, because phones pause the page's timers while the user reads the message with the code.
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
