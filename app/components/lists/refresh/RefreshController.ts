import { makeAutoObservable } from "mobx";
import { throwLater } from "../../../platform/throwLater";

interface Outcome {
  success?: boolean;
  /** Nothing is left to load. */
  noMore?: boolean;
}

/** The upper or the lower end of a list, where pulling starts an action. */
export class ListEnd {
  /** "armed": a release would start the action. */
  state: "idle" | "pulled" | "armed" | "running" | "finished" = "idle";
  /** How the last action went. A failure stays until the next one starts. */
  success = true;
  noMore = false;
  /** Milliseconds for which it shows how its action went. */
  private showOutcome = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "ListEnd", deep: false });
  }

  get isBusy(): boolean {
    return this.state === "running" || this.state === "finished";
  }

  pull(distance: number, triggerDistance: number): void {
    if (this.isBusy) return;
    this.state = distance <= 0 ? "idle" : distance < triggerDistance ? "pulled" : "armed";
  }

  /** Runs an action. It ends when its promise settles, or, if the caller ends it, with `finish`. */
  start(run: () => unknown, { callerEnds, showOutcome }: { callerEnds: boolean; showOutcome: number }): void {
    this.state = "running";
    this.showOutcome = showOutcome;
    Promise.resolve()
      .then(run)
      .then(
        () => callerEnds || this.finish({}),
        (error) => {
          this.finish({ success: false });
          throwLater(error);
        },
      );
  }

  finish({ success = true, noMore = false }: Outcome): void {
    if (this.state !== "running") return;
    Object.assign(this, { state: this.showOutcome > 0 ? "finished" : "idle", success, noMore });
    if (this.showOutcome > 0) setTimeout(() => this.settle(), this.showOutcome);
  }

  settle(): void {
    if (this.state === "finished") this.state = "idle";
  }

  reset(): void {
    Object.assign(this, { state: "idle", success: true, noMore: false });
  }
}

/** Lets a page end the refreshes and loads that its list has started. */
export class RefreshController {
  readonly header = new ListEnd();
  readonly footer = new ListEnd();

  finishRefresh(outcome: Outcome = {}): void {
    this.header.finish(outcome);
  }

  finishLoad(outcome: Outcome = {}): void {
    this.footer.finish(outcome);
  }

  /** Lets a list load again after it had no more. */
  resetLoadState(): void {
    this.footer.reset();
  }
}
